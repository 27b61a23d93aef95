/*
 * Keeps a single gold label in line with the saved gold, driven by signals alone. A change of the
 * gold is either queued in the counter or shown at once, and the update signals later step through
 * what was queued. Other signals switch the queue on, clear it or merge its entries.
 */
#include "ui/hud/GoldIndicator.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/enums/GameState.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

ENGINE_COMPONENT(GoldIndicator);

void GoldIndicator::OnCreated() {
  _gold.Bind(goldAmount);
  const Action<> showSaved(this, [this] { _gold.ShowSavedAmount(); });
  Signals::Get<UpdateGoldWidget>().AddListener(this, [this] { _gold.Step(); });
  Signals::Get<UpdateGoldWidgetWithDuration>().AddListener(this, [this](float seconds) { _gold.Step(seconds); });
  Signals::Get<PlayerGoldChanged>().AddListener(this, [this] {
    // QueueChange returning false means that the change was not queued, so no later step would
    // show it and it is stepped here.
    if (!_gold.QueueChange()) _gold.Step();
  });
  Signals::Get<RequestGoldWidgetUseHistory>().AddListener(this, [this] { _gold.UseHistory(); });
  Signals::Get<ResetGoldHistory>().AddListener(this, [this] { _gold.ResetHistory(); });
  Signals::Get<WonLevelYieldedMoreGold>().AddListener(this, [this] { _gold.MergeLastChangeIntoFirst(); });
  Signals::Get<ForceUpdateGoldWidgetGoldAmount>().AddListener(showSaved);
  Signals::Get<GameStateChanged>().AddListener(this, [this](GameState before, GameState now) {
    // Only the move from the menu into a level drops the queued changes.
    if (before != GameState::Menu || now != GameState::Gameplay) return;
    _gold.ResetHistory();
    _gold.Step();
  });
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted(showSaved);
}
