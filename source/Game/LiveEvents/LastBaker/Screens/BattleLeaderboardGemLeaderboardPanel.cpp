/*
 * Turns a loaded leaderboard page into a scrolling list of player rows with a line at the
 * elimination threshold. Initialize subscribes to the scroll controller's ActivePageUpdated. On
 * that event OnActivePageUpdated copies and trims the page's entries, wraps them in row data, asks
 * PlaceOfLine where the line goes, updates the list and scrolls to the player's own row. The row
 * objects read that data in SetupWithData and get the chest's rewards through the model. Cleanup
 * ends the subscription and the running scroll.
 */
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemLeaderboardPanel.h"

#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"
#include "Game/LiveEvents/LastBaker/Screens/BattleLeaderboardGemRainbowScrollController.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;
using LeaderboardPanel = BattleLeaderboardGemLeaderboardPanel;
using BakerPages = BattleLeaderboardGemLeaderboardPageProvider;

// --- Rows ---

struct BattleLeaderboardGemPlayerRowScrollObjectData final : ScrollObjectData {
    BattleLeaderboardGemPlayerRowScrollObjectData(LeaderboardPanel::LeaderboardEntry entry,
                                                  IBattleLeaderboardGemModel *model, GenericRewardTooltip *tooltip)
        : ScrollObjectData(ScrollObjectTypeEnum::BattleLeaderboardGemPlayerRow), Entry(std::move(entry)), Model(model),
          RewardTooltip(tooltip) {}

    // The row data owns its copy of the entry, so the list can still draw the row after the
    // provider has cleared or replaced the page.
    LeaderboardPanel::LeaderboardEntry Entry;
    Ref<IBattleLeaderboardGemModel> Model;
    // The tooltip of the whole list. A tooltip inside the row would be cut off at the row's edge.
    Ref<GenericRewardTooltip> RewardTooltip;
};

struct BattleLeaderboardGemEliminationScrollObjectData final : ScrollObjectData {
    BattleLeaderboardGemEliminationScrollObjectData()
        : ScrollObjectData(ScrollObjectTypeEnum::BattleLeaderboardGemElimination) {}
};

// A player's row: his rank, face and points, and the chest that he would win.
class BattleLeaderboardGemPlayerRowScrollObject final : public ScrollObjectV2 {
public:
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override {
        const auto *row = dynamic_cast<const BattleLeaderboardGemPlayerRowScrollObjectData *>(item.get());
        if (!row)
            return;
        ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
        const bool isLocal = row->Entry.Id == PlayerProfileUtil::LocalPlayerId();
        scoreText->SetText(ToText(row->Entry.Score));
        playerIcon->SetupWithPlayerId(row->Entry.Id);
        // Row objects are pooled and reused for other players, so both cases must be written each
        // time. Setting the highlight just for the local player would leave it on a row that later
        // shows somebody else.
        localBgImage->Host()->SetActive(isLocal);
        playerNameLabel->SetColor(isLocal ? localPlayerNameColor : defaultPlayerNameColor);
        ShowPlace(row->Entry.Rank + 1, isLocal);
        ShowRewards(*row);
    }
    void ResetOnGettingPooled() override {
        ScrollObjectV2::ResetOnGettingPooled();
        // Drops what belonged to the last player, so that neither his icon's listeners nor his
        // rewards live on in a pooled row.
        playerIcon->CleanupListeners();
        potentialRewards.clear();
    }

    void OnGiftBoxSpriteButton() {
        const auto *row = dynamic_cast<const BattleLeaderboardGemPlayerRowScrollObjectData *>(Data().get());
        // Uses the rewards that ShowRewards stored for this row, so the tooltip agrees with the
        // chest on screen. A row without rewards ignores the tap.
        if (row && !potentialRewards.empty())
            row->RewardTooltip
                ->UpdateViewData(potentialRewards, rewardToolTipTarget.Get(),
                                 RewardHolderView::RewardTextFormat::RewardFormatter, -1)
                .Show();
    }

    static void Describe(TypeDescription<BattleLeaderboardGemPlayerRowScrollObject> type) {
        using Self = BattleLeaderboardGemPlayerRowScrollObject;
        type.Base<ScrollObjectV2>()
            .Fields<&Self::scoreText, &Self::playerIcon, &Self::playerNameLabel, &Self::localPlayerNameColor,
                    &Self::defaultPlayerNameColor, &Self::localBgImage, &Self::rankText, &Self::rankImage,
                    &Self::rankSprites, &Self::rankTextLow, &Self::rankTextLowPlayerMaterial,
                    &Self::rankTextLowNonPlayerMaterial, &Self::giftBoxImage, &Self::rewardToolTipTarget,
                    &Self::containerProvider>()
            .Methods<&Self::OnGiftBoxSpriteButton>();
    }

private:
    // The place counts from 1. Places 1 to 3 get a medal and the others a number: place 3 takes
    // the sprite at index 3, so rankSprites needs at least four elements or at() throws, while
    // place 4 hides the medal and writes "4".
    void ShowPlace(int32_t place, bool isLocal) const {
        const bool hasMedal = place <= 3;
        rankImage->Host()->SetActive(hasMedal);
        rankText->SetText("");
        rankTextLow->Host()->SetActive(!hasMedal);
        if (hasMedal)
            return rankImage->SetSprite(rankSprites.at(size_t(place)).Get());
        rankTextLow->SetText(ToText(place));
        rankTextLow->SetSharedMaterial((isLocal ? rankTextLowPlayerMaterial : rankTextLowNonPlayerMaterial).Get());
    }
    // The model takes the rank as it is, from 0, but the container provider takes a place from 1,
    // so rank 2 asks for ordinal 3. Without a model or a rewards component the rewards are empty
    // and the chest is hidden.
    void ShowRewards(const BattleLeaderboardGemPlayerRowScrollObjectData &row) {
        const auto *rewards = row.Model ? row.Model->GetComponent<IBattleLeaderboardGemRewards>() : nullptr;
        potentialRewards = rewards ? rewards->GetCurrentPotentialRewardsForScoreAndRank(row.Entry.Score, row.Entry.Rank)
                                   : RewardModels();
        giftBoxImage->Host()->SetActive(!potentialRewards.empty());
        giftBoxImage->SetSprite(containerProvider->GetContainerClosedSpriteOrdinal(row.Entry.Rank + 1));
    }

    Ref<Label> scoreText;
    Ref<PlayerIconComponent> playerIcon;
    Ref<Label> playerNameLabel;
    Color localPlayerNameColor, defaultPlayerNameColor;
    Ref<Image> localBgImage;
    Ref<Label> rankText;
    Ref<Image> rankImage;
    // Indexed by the rank, which counts from 1; index 0 isn't used.
    std::vector<Ref<Sprite>> rankSprites;
    Ref<Label> rankTextLow;
    Ref<Material> rankTextLowPlayerMaterial, rankTextLowNonPlayerMaterial;
    Ref<Image> giftBoxImage;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<RewardContainerProvider> containerProvider;

    RewardModels potentialRewards;
};

// The line below which players would be out.
class BattleLeaderboardGemEliminationScrollObject final : public ScrollObjectV2 {
public:
    static void Describe(TypeDescription<BattleLeaderboardGemEliminationScrollObject> type) {
        type.Base<ScrollObjectV2>();
    }
};

// --- The panel ---

void LeaderboardPanel::Initialize(IBattleLeaderboardGemModel &model) {
    battleLeaderboardGemModel = &model;
    progressionBarViewContainer->SetActive(!model.Eliminated());
    spectatorViewContainer->SetActive(model.Eliminated());
    if (auto *streak = model.GetComponent<MultiplierWinStreakProgressCoordinator>(); streak && !model.Eliminated())
        progressBarView->InitializeAndAnimateMep(*streak);
    // The main popup calls Initialize again on each refresh, without a Cleanup in between, so the
    // handler may already be attached when this line runs.
    AddOnce(rainbowScrollController->ActivePageUpdated, {this, &LeaderboardPanel::OnActivePageUpdated});
}

void LeaderboardPanel::Cleanup() {
    battleLeaderboardGemModel = nullptr;
    // Empties the member as well as stopping the scroll, so the panel keeps no handle to a routine
    // that has ended.
    std::exchange(scrollRoutine, {}).Stop();
    rainbowScrollController->ActivePageUpdated.Remove(Delegate(this, &LeaderboardPanel::OnActivePageUpdated));
}

void LeaderboardPanel::OnActivePageUpdated(const std::string &pageId) {
    IBattleLeaderboardGemModel *model = battleLeaderboardGemModel.Get();
    const BakerPages::Page *page = rainbowScrollController->PageProvider().TryGetPage(pageId);
    if (!model || !page)
        return;
    int32_t maxThreshold = -1;
    if (const auto *elimination = model->GetComponent<IBattleLeaderboardGemElimination>())
        elimination->TryGetMaxEliminationThresholdRank(maxThreshold);
    // Works on a copy, because rows are dropped below while the provider's page must stay whole
    // for its own lookups. A maxThreshold of 49 keeps rank 49 and drops rank 50.
    std::vector<LeaderboardEntry> entries = page->Entries;
    std::erase_if(entries, [maxThreshold](const LeaderboardEntry &entry) { return entry.Rank > maxThreshold; });

    // The tooltip may still point at a row that is about to be replaced.
    genericRewardTooltip->HideInstant();
    std::vector<ListItem> items;
    for (const LeaderboardEntry &entry : entries)
        items.push_back(
            std::make_shared<BattleLeaderboardGemPlayerRowScrollObjectData>(entry, model, genericRewardTooltip.Get()));
    // Searches after the trimming, so that the index fits the rows that are really listed. If the
    // player isn't among them, ownRow is 0 and the list scrolls to its top.
    const auto own = std::ranges::find(entries, PlayerProfileUtil::LocalPlayerId(), &LeaderboardEntry::Id);
    size_t ownRow = own == entries.end() ? 0 : size_t(own - entries.begin());
    if (const std::optional<size_t> line = PlaceOfLine(pageId, entries, maxThreshold)) {
        // Until this insert, items and entries match one to one, so an index into entries also
        // fits items. An index equal to the number of entries puts the line below the last row.
        items.insert(items.begin() + ptrdiff_t(*line),
                     std::make_shared<BattleLeaderboardGemEliminationScrollObjectData>());
        // A line at or above the player's row pushes it down by one: with ownRow 4, a line at 4
        // makes it 5, but a line at 5 leaves it at 4.
        if (own != entries.end() && *line <= ownRow)
            ++ownRow;
    }
    SetScrollRectEnabled(true);
    rows->Update(std::move(items));
    // Has to follow the update, because the index counts the new items, line included.
    ScrollToIndex(int32_t(ownRow));
}

// Needs the model to be set, which OnActivePageUpdated has checked. The entries must be the
// trimmed ones in list order, since the result is an index into them.
std::optional<size_t> LeaderboardPanel::PlaceOfLine(const std::string &pageId,
                                                    const std::vector<LeaderboardEntry> &entries,
                                                    int32_t maxThreshold) const {
    const auto *elimination = battleLeaderboardGemModel->GetComponent<IBattleLeaderboardGemElimination>();
    int32_t threshold = -1;
    if (!elimination || !elimination->TryGetCurrentEliminationThresholdRank(threshold))
        return std::nullopt;
    int32_t best = 0, worst = 0;
    // Without a rank range there is nothing to compare the threshold with. The bottom pages still
    // get their line, below whatever rows are left; other pages get none.
    if (!rainbowScrollController->PageProvider().TryGetMinAndMaxRankForPage(pageId, maxThreshold, best, worst))
        return BakerPages::IsBottom(pageId) ? std::optional(entries.size()) : std::nullopt;
    // Relies on the entries being sorted from the best rank down. Ranks 0 to 9 with a threshold of
    // 4 give index 5, between ranks 4 and 5; a page that starts at rank 20 gives index 0.
    const auto firstOut =
        std::ranges::find_if(entries, [threshold](const LeaderboardEntry &entry) { return entry.Rank > threshold; });
    if (firstOut != entries.end())
        return size_t(firstOut - entries.begin());
    if (threshold < best)
        return 0;
    return threshold >= worst ? std::optional(entries.size()) : std::nullopt;
}

void LeaderboardPanel::ScrollToIndex(int32_t index) {
    // The previous scroll has to stop first, or two routines would move the list at once.
    scrollRoutine.Stop();
    ScrollViewControllerV2 &list = rows->Controller();
    list.ResetScrollPos();
    scrollRoutine = Services::Async()->StartRoutine(list.ScrollToIndex(&rows->Container(), index, true, true, 1));
}

void LeaderboardPanel::SetScrollRectEnabled(bool isEnabled) const { scrollRectBg->SetActive(isEnabled); }

void LeaderboardPanel::SetButtonStates(bool isClosed) const {
    if (buttonOpen)
        buttonOpen->SetActive(isClosed);
    if (buttonClose)
        buttonClose->SetActive(!isClosed);
}

// Sets just the trigger. The buttons swap later, when the clip calls OnShowComplete, so the open
// button stays in place during the slide.
void LeaderboardPanel::ShowLeaderboard() const {
    if (animator)
        animator->SetTrigger("Show");
}
void LeaderboardPanel::HideLeaderboard() const {
    if (animator)
        animator->SetTrigger("Hide");
}

void LeaderboardPanel::Describe(TypeDescription<LeaderboardPanel> type) {
    using Self = LeaderboardPanel;
    type.Base<Component>()
        .Fields<&Self::rows, &Self::genericRewardTooltip, &Self::scrollRectBg, &Self::buttonOpen, &Self::buttonClose,
                &Self::animator, &Self::progressionBarViewContainer, &Self::progressBarView,
                &Self::spectatorViewContainer, &Self::rainbowScrollController>()
        .Methods<&Self::ShowLeaderboard, &Self::HideLeaderboard>()
        .Method<&Self::OnShowComplete>("OnShowComplete")
        .Method<&Self::OnHideComplete>("OnHideComplete")
        .Method<&Self::SetScrollRectEnabled>("SetScrollRectEnabled");
}
DESCRIBED_TYPE(BattleLeaderboardGemPlayerRowScrollObject, "Tarrowby.BattleLeaderboardGemPlayerRowScrollObject")
DESCRIBED_TYPE(BattleLeaderboardGemEliminationScrollObject, "Tarrowby.BattleLeaderboardGemEliminationScrollObject")
DESCRIBED_TYPE(BattleLeaderboardGemLeaderboardPanel, "Tarrowby.BattleLeaderboardGemLeaderboardPanel")

}
