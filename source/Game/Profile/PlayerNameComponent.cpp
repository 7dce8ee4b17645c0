/*
 * Writes a player's or bot's name into a label. Names pass through SetupWithName, which adds the
 * prefix, and then SetupWithText, which blanks whatever the label can't write. Show picks the name
 * from a profile, while SetupWithPlayerId bridges the time until there is one.
 */
#include "Game/Profile/PlayerNameComponent.h"

#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;

void PlayerNameComponent::SetupWithText(std::string_view text) {
    if (!playerName)
        return;
    SetVisible(true);
    // This tests the whole text, prefix included, whereas Show tests the bare name in order to
    // choose a substitute.
    playerName->SetText(LabelTextUtility::IsForeignName(playerName, text) ? "" : text);
    // Without a prefix, Reset gets here with an empty text, and the setup stays open until a name
    // comes.
    if (!text.empty())
        CompleteSetup();
}

void PlayerNameComponent::SetupWithName(const std::string &newName) { SetupWithText(namePrefix + newName); }

void PlayerNameComponent::Reset() {
    BeginSetup();
    SetupWithName("");
}

void PlayerNameComponent::Show(const PlayerPtr &player) {
    Reset();
    if (!player)
        return CompleteSetup();
    const bool isNamelessSelf = !player->Id.empty() && player->Id == PlayerProfileUtil::LocalPlayerId() &&
                                player->DisplayName.empty() && useEmptyLocalPlayerNameOverride;
    // The translated word goes straight to SetupWithText, so it appears without the prefix.
    if (isNamelessSelf)
        SetupWithText(Norvex::Services::Translation()->Translate(ME_KEY));
    else if (LabelTextUtility::IsForeignName(playerName, player->DisplayName))
        SetupWithName(PlayerProfileUtil::GetFallbackUIDisplayName(player->Id));
    else
        SetupWithName(PlayerProfileUtil::GetUIDisplayName(*player));
}

void PlayerNameComponent::SetupWithPlayerId(const std::string &playerId) {
    if (!playerId.empty() && playerId == PlayerProfileUtil::LocalPlayerId())
        return SetupWithLocalPlayer();
    // The order matters: emptying the widget blanks the label, so the name made of the id has to
    // be set afterwards, and Follow comes last to replace it.
    SetupWithEmptyPlayer();
    if (!playerId.empty())
        SetupWithName(PlayerProfileUtil::GetFallbackUIDisplayName(playerId));
    Follow(playerId);
}

void PlayerNameComponent::SetupWithBotProfileId(int32_t botProfileId) {
    SetupWithEmptyPlayer();
    if (botProfileId < 0)
        return CompleteSetup();
    using BotInfo = LowQualityBotProfileProvider::BotInfo;
    const auto onInfo = [this](const std::optional<BotInfo> &info) {
        if (info)
            SetupWithName(info->BotName);
        else
            CompleteSetup();
    };
    ServiceRef<LowQualityBotProfileProvider>()->GetBotInfo(botProfileId)->WithValue({CurrentSetup(), onInfo});
}

void PlayerNameComponent::SetVisible(bool isVisible) {
    if (playerName)
        playerName->SetEnabled(isVisible);
}

void PlayerNameComponent::Describe(TypeDescription<PlayerNameComponent> type) {
    type.Base<PlayerWidget>().Fields<&PlayerNameComponent::playerName>();
}
DESCRIBED_TYPE(PlayerNameComponent, "Tarrowby.PlayerNameComponent")

}
