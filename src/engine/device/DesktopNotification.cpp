#include "engine/device/DesktopNotification.h"

#include <gio/gio.h>

#include "engine/device/DeviceFacts.h"
#include "engine/objects/Routine.h"

namespace Engine {

// The service may be slow to answer or has to be started first, so no frame waits for it.
void ShowDesktopNotification(const std::string& title, const std::string& body) {
  PostToPool([title, body] {
    constexpr const char* Service = "org.freedesktop.Notifications";
    constexpr int LongestWait = 2000;
    GDBusConnection* bus = g_bus_get_sync(G_BUS_TYPE_SESSION, nullptr, nullptr);
    if (!bus) return;
    g_dbus_connection_set_exit_on_close(bus, false);
    GVariant* const content = g_variant_new("(susssasa{sv}i)", DeviceFacts::ProductName, 0u, "applications-games",
                                            title.c_str(), body.c_str(), nullptr, nullptr, -1);
    GVariant* const answer =
        g_dbus_connection_call_sync(bus, Service, "/org/freedesktop/Notifications", Service, "Notify", content, nullptr,
                                    G_DBUS_CALL_FLAGS_NONE, LongestWait, nullptr, nullptr);
    if (answer) g_variant_unref(answer);
    g_object_unref(bus);
  });
}

}  // namespace Engine
