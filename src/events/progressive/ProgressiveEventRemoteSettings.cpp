/*
 * Supplies the built-in event configuration, a JSON text put together from two shared step tables,
 * and registers the settings for remote values. Events 201 and 202 use the same table, so an edit
 * there changes both.
 */
#include "events/progressive/ProgressiveEventRemoteSettings.h"

#include "engine/data/Record.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

namespace {

// The three lists run in parallel with 25 entries each: the first step pairs count 50 with reward
// type 6 and amount 1. Change their lengths together. The text has no outer braces or commas,
// because it is spliced into an event object.
constexpr const char* ColorHuntSteps =
    R"("missionCounts":[50,100,200,800,200,600,1200,400,1000,1600,800,2000,800,2200,1200,4000,1600,4000,8000,2000,)"
    R"(4000,40000,2000,20000,40000],"rewardTypes":[6,1,5,20,14,9,11,20,12,1,7,20,5,10,14,12,20,10,1,20,11,9,7,14,1],)"
    R"("rewardAmounts":[1,100,30,15,30,30,2,30,2,400,30,30,60,2,60,3,30,5,2000,30,5,60,60,120,10000])";

constexpr const char* RocketHuntSteps =
    R"("missionCounts":[5,10,20,100,25,200,50,300,100,400,150,200,800,200,750,5000,400,4000,500,8000],)"
    R"("rewardTypes":[4,1,5,20,14,10,9,20,7,1,12,20,9,7,11,20,14,10,14,1],)"
    R"("rewardAmounts":[1,100,30,15,30,1,30,30,30,500,1,30,30,60,2,30,60,3,120,10000])";

}  // namespace

std::string ProgressiveEventRemoteSettings::ProgressiveEventConfig =
    std::string(R"({"events":[{"eventId":201,"eventName":{"en":"Compass Hunt","tr":"Pusula Avı",)") +
    R"("pt":"Caça à Bússola"},"missionType":1004,)" + ColorHuntSteps + R"(,"eventDuration":4},)" +
    R"({"eventId":203,"eventName":{"en":"Rocket Hunt","tr":"Roket Avı","pt":"Caça ao Foguete"},"missionType":7,)" +
    RocketHuntSteps + R"(,"eventDuration":3},)" +
    R"({"eventId":202,"eventName":{"en":"Cup Hunt","tr":"Kupa Avı","pt":"Caça à Copa"},"missionType":1003,)" +
    ColorHuntSteps + R"(,"eventDuration":4}]})";

// Stays below the JSON text: statics of one source file are built from top to bottom, so the text
// exists before this object.
static const RemoteConfigDefinitionClass<ProgressiveEventRemoteSettings> ProgressiveEventRemote;
