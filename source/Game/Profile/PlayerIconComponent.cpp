/*
 * Passes setup, visibility and cleanup on to the picture, frame and name that make up a player's
 * icon, and reports when they have finished. Parts() decides which of them take part; the bot
 * setups address them one by one, because they need different calls. Listeners wait in
 * onIconSetupComplete until the last unfinished part reports back.
 */
#include "Game/Profile/PlayerIconComponent.h"

#include "Game/Profile/PlayerProfileBuilder.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// While showName is off, the name is left out of hiding and cleanup too, and completion doesn't
// wait for it.
std::vector<PlayerWidget *> PlayerIconComponent::Parts() const {
    std::vector<PlayerWidget *> parts{image.Get(), frame.Get(), showName ? name.Get() : nullptr};
    std::erase(parts, nullptr);
    return parts;
}

void PlayerIconComponent::SetupWithPlayer(const PlayerPtr &player) {
    for (PlayerWidget *part : Parts())
        part->SetupWithPlayer(player);
}

void PlayerIconComponent::SetupWithLocalPlayer() { SetupWithPlayer(PlayerProfileBuilder::BuildUpdatedPlayerProfile()); }

void PlayerIconComponent::SetupWithPlayerId(const std::string &playerId) {
    // The local player's profile is built once for all parts instead of being fetched by each. An
    // empty id must not match, since LocalPlayerId() can be empty too and an unknown player would
    // then appear as the local one.
    if (!playerId.empty() && playerId == PlayerProfileUtil::LocalPlayerId())
        return SetupWithLocalPlayer();
    for (PlayerWidget *part : Parts())
        part->SetupWithPlayerId(playerId);
}

void PlayerIconComponent::SetupWithBotProfileId(int32_t botProfileId) {
    if (image)
        image->SetupWithBotProfileId(botProfileId);
    // With the id as index, a bot keeps its frame as long as the defaults stay the same.
    if (frame)
        frame->SetupWithDefaultFrameByIndex(botProfileId);
    if (name && showName)
        name->SetupWithBotProfileId(botProfileId);
}

void PlayerIconComponent::SetupWithBotProfile(const std::shared_ptr<IBotProfile> &botProfile) {
    const IBotProfile &bot = Require(botProfile, "botProfile");
    if (image)
        image->SetupWithBotProfile(botProfile);
    if (frame)
        frame->SetupWithDefaultFrameByIndex(bot.Id());
    if (name && showName) {
        // A name that an earlier setup is still loading would otherwise replace the bot's.
        name->CleanupListeners();
        name->SetupWithName(bot.DisplayName());
    }
}

void PlayerIconComponent::SetupWithEmptyPlayer() {
    for (PlayerWidget *part : Parts())
        part->SetupWithEmptyPlayer();
}

void PlayerIconComponent::SetVisible(bool isVisible) {
    for (PlayerWidget *part : Parts())
        part->SetVisible(isVisible);
}

void PlayerIconComponent::CleanupListeners() {
    for (PlayerWidget *part : Parts())
        part->CleanupListeners();
}

// True if there are no parts at all.
bool PlayerIconComponent::SetupComplete() const { return std::ranges::all_of(Parts(), &PlayerWidget::SetupComplete); }

void PlayerIconComponent::AddSetupCompleteListener(const Action &callback) {
    if (!callback)
        return;
    if (SetupComplete())
        return callback();
    onIconSetupComplete.push_back(callback);
    // Every waiting callback hooks the unfinished parts again. With two callbacks and only the
    // frame pending, the frame is hooked twice: the first call runs both callbacks, the second
    // finds the list empty.
    for (PlayerWidget *part : Parts()) {
        if (!part->SetupComplete())
            part->OnSetupComplete.push_back(Delegate(this, &PlayerIconComponent::TryNotifySetupCompleteListeners));
    }
}

void PlayerIconComponent::TryNotifySetupCompleteListeners() {
    // A part has to count as complete before it calls this, or the last part's call would have no
    // effect.
    if (!SetupComplete())
        return;
    // The list is emptied before the callbacks run, so a callback can add a new listener without
    // disturbing this loop.
    for (const Action &callback : std::exchange(onIconSetupComplete, {}))
        callback();
}

void PlayerIconComponent::Describe(TypeDescription<PlayerIconComponent> type) {
    type.Base<Component>()
        .Interface<IPlayerWidget>()
        .Fields<&PlayerIconComponent::image, &PlayerIconComponent::frame, &PlayerIconComponent::name,
                &PlayerIconComponent::showName>();
}
DESCRIBED_TYPE(PlayerIconComponent, "Tarrowby.PlayerIconComponent")

}
