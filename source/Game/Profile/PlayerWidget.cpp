/*
 * Runs the setups of a reusable widget: each cancels what is pending, then shows a given profile,
 * or shows the unknown look and listens for the profile of an id. Callbacks hang on targets that
 * the next setup replaces. In the picture widgets a placeholder loads beside the real picture and
 * is dropped when that one is ready.
 */
#include "Game/Profile/PlayerWidget.h"

#include "Game/Profile/PlayerProfileBuilder.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;

void PlayerWidget::SetupWithPlayer(const PlayerPtr &player) {
    CleanupListeners();
    Show(player);
}

void PlayerWidget::SetupWithLocalPlayer() { SetupWithPlayer(PlayerProfileBuilder::BuildUpdatedPlayerProfile()); }

void PlayerWidget::SetupWithPlayerId(const std::string &playerId) {
    SetupWithEmptyPlayer();
    Follow(playerId);
}

void PlayerWidget::SetupWithEmptyPlayer() {
    CleanupListeners();
    Reset();
}

// Shows the player. An unknown one has a temporary profile until the real one comes.
void PlayerWidget::Follow(const std::string &playerId) {
    // There is no profile to wait for, so the unknown look is final and those waiting for
    // completion are called now.
    if (playerId.empty())
        return CompleteSetup();
    const auto future = playerFuture = ServiceRef<WendalPlayerProfileWrapper>()->TryGetPlayer(playerId);
    subscription.emplace();
    future->AddListener({&*subscription, [this](const PlayerPtr &player) { Show(player); }});
}

void PlayerWidget::CleanupListeners() {
    DropPending();
    // The listener is taken off before its target is destroyed. Follow sets the future and the
    // subscription together, so the subscription exists whenever the future does.
    if (playerFuture)
        playerFuture->ClearAllListenersWithTarget(&*subscription);
    playerFuture = nullptr;
    subscription.reset();
}

void PlayerWidget::BeginSetup() {
    isSetupComplete = false;
    DropPending();
}

void PlayerWidget::CompleteSetup() {
    isSetupComplete = true;
    // The list is emptied before the first call, so a callback can add another or start a new
    // setup without disturbing the loop.
    for (const Action &callback : std::exchange(OnSetupComplete, {}))
        callback();
}

void PlayerPictureWidget::Reset() {
    BeginSetup();
    DropPlaceholder();
    LoadPlaceholder();
}

void PlayerPictureWidget::Load(const WeakReference &reference, const Draw &draw) const {
    constexpr bool cacheAsset = true;
    if (const auto load = ServiceRef<ISpriteService>()->TryLoadSprite(reference, cacheAsset))
        load->WithValue([draw](const Ref<Sprite> &sprite) { draw(sprite.Get()); });
}

// Null leaves the placeholder in place and the setup incomplete, as does a sprite that SetSprite
// can't draw. ShowResultOrPlaceholder instead takes null as the final answer and completes.
void PlayerPictureWidget::ShowResult(Sprite *sprite) {
    if (!sprite)
        return;
    DropPlaceholder();
    if (SetSprite(sprite))
        CompleteSetup();
}

void PlayerPictureWidget::ShowResultOrPlaceholder(Sprite *sprite) {
    if (sprite)
        ShowResult(sprite);
    else
        CompleteSetup();
}

void PlayerWidget::Describe(TypeDescription<PlayerWidget> type) { type.Base<Component>().Interface<IPlayerWidget>(); }
void PlayerPictureWidget::Describe(TypeDescription<PlayerPictureWidget> type) { type.Base<PlayerWidget>(); }
DESCRIBED_TYPE(PlayerWidget, "Tarrowby.PlayerWidget")
DESCRIBED_TYPE(PlayerPictureWidget, "Tarrowby.PlayerPictureWidget")

}
