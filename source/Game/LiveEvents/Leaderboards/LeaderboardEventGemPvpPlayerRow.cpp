/*
 * Fills one row of a ranking list from its data item and clears it again when the list pools it.
 * SetupWithData hands the player's score, rank and ID to the helpers below, and ShowReward keeps
 * the rewards that the model gives for that rank. The gift box button reads those kept rewards
 * later, so it opens nothing before a setup or after ResetOnGettingPooled.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpPlayerRow.h"

#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpModel.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Rewards/IRewardService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Row = LeaderboardEventGemPvpPlayerRowScrollObject;

// --- A rank ---

void LeaderboardEventGemPvpPlace::Show(int32_t place) const {
    // Rank 2 gives no text and rankSprites[2]; rank 4 gives the text "4" and rankSprites[0]. A
    // rank below 1 also uses index 0 but shows no number. The podium needs a list of four entries,
    // since at() throws for an index past the end.
    const bool isPodium = place >= 1 && place <= 3;
    rankText->SetText(isPodium || place < 1 ? "" : ToText(place));
    Sprite *const sprite = rankSprites.at(isPodium ? size_t(place) : 0).Get();
    rankImage->SetSprite(sprite);
    // The pointer serves as the flag: without a sprite the image is hidden, so that no blank
    // picture stands beside the number.
    rankImage->Host()->SetActive(sprite);
}

void LeaderboardEventGemPvpPlace::Describe(TypeDescription<LeaderboardEventGemPvpPlace> type) {
    type.Fields<&LeaderboardEventGemPvpPlace::rankText, &LeaderboardEventGemPvpPlace::rankImage,
                &LeaderboardEventGemPvpPlace::rankSprites>();
}

int32_t ContainerOrdinalOf(const LeaderboardEventGemPvpRewardWrapper &reward, int32_t place) {
    return reward.IsPodiumReward ? place : 0;
}

// --- A row ---

void Row::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    // An item of another type gives null here. The row then returns before the base class has seen
    // the item, and keeps what it showed.
    const auto *row = dynamic_cast<const LeaderboardEventGemPvpPlayerRowScrollObjectData *>(item.get());
    if (!row || !row->Model)
        return;
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    const BasicLeaderboardPlayerData &player = row->Wrapper.CurrentWrapper;
    scoreText->SetText(ToText(player.Score));
    rank.Show(player.Rank);
    ShowPlayer(player.PlayerId);
    ShowReward(*row->Model, player.Rank);
    if (Sprite *sprite = row->Model->ProgressSprite())
        progressImage->SetSprite(sprite);
}

void Row::ShowPlayer(const std::string &playerId) const {
    const bool isLocal = playerId == PlayerProfileUtil::LocalPlayerId();
    // Set for both outcomes, as a reused row may have shown the local player before.
    localBgImage->Host()->SetActive(isLocal);
    playerNameLabel->SetColor(isLocal ? localPlayerNameColor : defaultPlayerNameColor);
    if (isLocal) {
        playerIcon->SetupWithLocalPlayer();
        playerName->SetupWithLocalPlayer();
    } else {
        playerIcon->SetupWithPlayerId(playerId);
        playerName->SetupWithPlayerId(playerId);
    }
}

void Row::ShowReward(const LeaderboardEventGemPvpModel &model, int32_t place) {
    const LeaderboardEventGemPvpRewardWrapper reward = model.TryGetPotentialRewardWrapper(place);
    // Kept in the row for OnGiftBoxSpriteButton, which runs after this wrapper is gone.
    potentialRewardModelsForRank = reward.RewardModels;
    giftBoxImage->Host()->SetActive(reward.IsValid());
    giftBoxImage->SetSprite(
        rewardContainerProvider->GetContainerClosedSpriteOrdinal(ContainerOrdinalOf(reward, place)));
}

void Row::OnGiftBoxSpriteButton() const {
    const auto *row = dynamic_cast<const LeaderboardEventGemPvpPlayerRowScrollObjectData *>(Data().get());
    // A rank without rewards has an empty list, and then no tooltip opens.
    if (row && row->RewardTooltip && !potentialRewardModelsForRank.empty())
        row->RewardTooltip
            ->UpdateViewData(potentialRewardModelsForRank, rewardToolTipTarget.Get(),
                             RewardHolderView::RewardTextFormat::RewardFormatter, Norvex::IRewardService::UNSEEDED)
            .Show(true, 2);
}

void Row::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    // Cleared so that a pooled row can't offer the rewards of the rank it showed last.
    potentialRewardModelsForRank.clear();
    playerIcon->CleanupListeners();
    playerName->CleanupListeners();
}

void Row::Describe(TypeDescription<LeaderboardEventGemPvpPlayerRowScrollObject> type) {
    type.Base<ScrollObjectV2>()
        .Fields<&Row::playerIcon, &Row::playerName, &Row::playerNameLabel, &Row::localPlayerNameColor,
                &Row::defaultPlayerNameColor, &Row::localBgImage, &Row::rank, &Row::scoreText, &Row::progressImage,
                &Row::giftBoxImage, &Row::rewardToolTipTarget, &Row::rewardContainerProvider>()
        .Methods<&Row::OnGiftBoxSpriteButton>();
}
DESCRIBED_TYPE(LeaderboardEventGemPvpPlayerRowScrollObject, "Tarrowby.LeaderboardEventGemPvpPlayerRowScrollObject")

}
