/*
 * Shows a season's reward track as a progress bar above a list of tiers, and pays out the rewards
 * that the player claims there. Setup takes the season from the daily specials' quest and fills
 * the list with a row for each tier, and each row hands its free and paid reward to an element
 * with its own claim button. The bar, the marker and the rows all subtract the season's granted
 * items, which the player hasn't seen yet. The bar's animation counts that number down, so rows
 * and marker only catch up when they are set up again afterwards.
 */
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsTab.h"

#include "Game/LiveEvents/DailySpecials/DailySpecialsV2Popup.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

using namespace Norvex;
using DailyState = DailySpecialsV2MainQuestModel::SeasonalQuestsState;

// --- Progress bar ---

SeasonalRewardsMainQuestModel *SeasonalRewardsTopContainer::Season() const {
    return dailyQuestModel ? dailyQuestModel->SeasonalQuestModel() : nullptr;
}

// A quest of another type makes the cast yield null; the bar then gets the daily title and stays
// hidden.
void SeasonalRewardsTopContainer::Setup(IBaseQuestModel *const &data) {
    QuestComponent::Setup(data);
    dailyQuestModel = dynamic_cast<DailySpecialsV2MainQuestModel *>(data);
    const SeasonalRewardsMainQuestModel *const season = Season();
    const bool isVisible = dailyQuestModel && dailyQuestModel->SeasonVisible();
    ITranslationService &texts = *Services::Translation();
    title->SetText(texts.Translate(isVisible ? "daily_specials_v2_title_seasonal" : "daily_specials_v2_title_daily"));
    constexpr int64_t day = 86'400'000;
    // Rounds up to whole days: 1 ms left gives 1, exactly 86,400,000 ms gives 1, and one more ms
    // gives 2. A missing season or a negative time gives 0, which selects the text for a finished
    // season.
    const auto days = int32_t((std::max<int64_t>(0, season ? season->TimeLeft() : 0) + day - 1) / day);
    // Rewards can still be claimed for a while after the season's end, so the text then says that the season is over.
    seasonEndsIn->SetText(days > 0 ? texts.TranslatePlural("daily_specials_v2_season_ends_in", days, days)
                                   : texts.Translate("daily_specials_v2_season_over"));
    // Depends on the season being active, while the title depends on its being visible, so the two
    // can differ.
    seasonalProgressRoot->SetActive(season && season->IsActive());
}
// Counts all items at first; AnimateProgress then sets the bar back to what the player saw last.
void SeasonalRewardsTopContainer::Bind() { RefreshProgress(0, false); }
// Items not yet shown stay stored in the season, so the animation can go on from there later.
void SeasonalRewardsTopContainer::Unbind() { animRoutine.Stop(); }

// Finds the tier that the progress falls in and measures the bar from the goal before it. With
// goals at 10 and 15, a progress of 12 gives the text "2/5" and a fill of 0.4. Without a season it
// returns 0 and leaves the bar alone.
float SeasonalRewardsTopContainer::RefreshProgress(int32_t granted, bool inclusive) {
    const SeasonalRewardsMainQuestModel *const season = Season();
    if (!season)
        return 0;
    if (granted < 0)
        granted = season->GrantedSeasonalQuestItems();
    // The cap applies before the subtraction: 12 items with a maximum of 10 and 3 granted give 7,
    // not 9.
    const int32_t progress = std::min(season->SeasonalQuestItems(), season->MaxProgress()) - granted;
    const int32_t tier = season->GetTierFromProgress(progress, inclusive);
    const int32_t previous = season->GetGoalFromTier(tier - 1);
    const int32_t wanted = season->GetGoalFromTier(tier) - previous;
    // This is the tier that the current bar leads to, and SetPipTarget looks for it later. It
    // stays at the last tier once there is no further one.
    promoteTier = std::min(tier + 1, season->MaxPossibleTier());
    seasonTier->SetText(ToText(promoteTier));
    // True if there is nothing more to gather.
    const bool isThrough = wanted == 0 && progress == previous;
    const float fill = isThrough ? 1 : float(progress - previous) / float(wanted);
    progressText->SetText(isThrough ? "" : Format(progressTemplate, progress - previous, wanted));
    progressFill->SetFillAmount(fill);
    return fill;
}

// A routine that is still running is stopped first, since two of them would both move the bar and
// overwrite the stored count.
void SeasonalRewardsTopContainer::AnimateProgress(Animator *popupAnimator) {
    animator = popupAnimator;
    animRoutine.Stop();
    animRoutine = StartRoutine(EnumeratorProgress());
}

// Counts the unseen items down to 0 and shows the bar once for each. With goals at 10, 15 and 20,
// 16 items and 2 of them unseen, it starts at 4/5, fills to 5/5, plays the unlocking, shows the
// next tier empty and ends at 1/5.
Routine SeasonalRewardsTopContainer::EnumeratorProgress() {
    // Gives a season that isn't set yet one frame to arrive, and gives up if it is still missing.
    if (!Season())
        co_await NextFrame();
    SeasonalRewardsMainQuestModel *const season = Season();
    if (!season)
        co_return;
    // Starts as false, so that a goal reached before this run shows as the next tier's empty bar
    // and not as a full one to celebrate again.
    bool inclusive = false;
    for (int32_t granted = season->GrantedSeasonalQuestItems(); granted >= 0; --granted) {
        // Stores how many items are still to be shown, so that a player who closes the popup now sees them at its next
        // opening.
        season->SetGrantedSeasonalQuestItems(granted);
        const float fill = RefreshProgress(granted, inclusive);
        if (fill >= 1) {
            co_await UnlockTierAnimation();
            co_await WaitForSeconds(0.05f);
            // Switches from the full tier to the next one, which also moves the tier number and
            // promoteTier on. This has to wait until the animation is over, as promoteTier still
            // names the tier being celebrated until then.
            RefreshProgress(granted, false);
        }
        // At 0 no item is left to move towards. After an unlocking the bar already shows the next
        // tier, so the movement must be measured from that tier too.
        if (granted > 0)
            co_await RefreshProgressBar(granted, inclusive && fill < 1);
        inclusive = true;
    }
}

// Moves the bar by one item in tenths, from the progress without the `granted` items to one item
// more. At 4 of 5 it goes from 0.8 through 0.9 at step 5 to 1. The 11 steps wait 0.07 seconds
// each, about 0.77 in all.
Routine SeasonalRewardsTopContainer::RefreshProgressBar(int32_t granted, bool inclusive) {
    const SeasonalRewardsMainQuestModel *const season = Season();
    if (!season)
        co_return;
    const int32_t progress = std::min(season->SeasonalQuestItems(), season->MaxProgress()) - granted;
    const int32_t tier = season->GetTierFromProgress(progress, inclusive);
    const int32_t previous = season->GetGoalFromTier(tier - 1);
    const auto wanted = float(season->GetGoalFromTier(tier) - previous);
    // The test of `wanted` avoids a division by zero where there is no further goal.
    for (int32_t step = 0; step <= 10 && wanted > 0; ++step) {
        const float fill = (float(progress - previous) + float(step) * 0.1f) / wanted;
        progressFill->SetFillAmount(fill > 1 ? fill - 1 : fill);
        co_await WaitForSeconds(0.07f);
    }
}

// Runs until an animation event of the popup's clip resets animatingUnlockTier.
Routine SeasonalRewardsTopContainer::UnlockTierAnimation() {
    // Raised before the trigger, so that a reset coming from the animation can't be overwritten.
    animatingUnlockTier = true;
    if (animator)
        animator->SetTrigger("tier_complete");
    while (animatingUnlockTier)
        co_await NextFrame();
}

// Uses the promoteTier of the latest RefreshProgress, so it belongs after that call. It takes the
// first row with that tier; if no row shows it, the destination stays where it was.
void SeasonalRewardsTopContainer::SetPipTarget() {
    for (const SeasonalRewardsTierElement *const row :
         rewardContainer->GetComponentsInChildren<SeasonalRewardsTierElement>())
        if (row->Tier() == std::max(promoteTier, 0))
            return animPipDestination->SetPosition(row->PipTransform().Position());
}

// --- List of tiers ---

void SeasonalRewardsPanel::Setup(IBaseQuestModel *const &data) {
    // Runs again whenever the panel gets a quest. The list is built on the first visible call and
    // afterwards only if the season or its tracks have changed.
    QuestComponent::Setup(data);
    dailySpecialsQuest = dynamic_cast<DailySpecialsV2MainQuestModel *>(data);
    seasonalRewardsQuest = dailySpecialsQuest ? dailySpecialsQuest->SeasonalQuestModel() : nullptr;
    setMarkerOnPreviousTier = false;
    const bool isVisible = dailySpecialsQuest && dailySpecialsQuest->SeasonVisible();
    // The two containers exclude each other through their alpha, and both objects stay active.
    rewardUnavailableContainer->SetAlpha(isVisible ? 0 : 1);
    rewardContainer->SetAlpha(isVisible ? 1 : 0);
    ShowPurchase();
    if (!isVisible)
        return;
    // Builds the season's combined track again, since another season may have used its tracks.
    seasonalRewardsQuest->JoinTracks();
    if (!std::exchange(initialized, true)) {
        // Measured only once, before SetupRewardElements moves the gradient. Later offsets all
        // start from this position, so they don't add up.
        gradientHeight = gradient->Rect().height;
        gradientStartY = gradient->AnchoredPosition().y;
        SetupSeasonalQuestPanels();
    } else if (!ShowsRowsOf(seasonalRewardsQuest.Get())) {
        CreateData();
        scrollController->SetData(0, scrollContainerData);
    }
}
// Whether the rows show this season with its current tracks. The popup object is reused, so they may belong to an
// earlier season.
bool SeasonalRewardsPanel::ShowsRowsOf(const SeasonalRewardsMainQuestModel *season) const {
    // An empty list has no row to compare and therefore counts as outdated.
    const auto *const row = scrollContainerData.empty()
                                ? nullptr
                                : dynamic_cast<const DuoTierContainer *>(scrollContainerData.front().get());
    // Compares the track objects themselves, not their contents, so a season that has got new
    // track objects has its rows built again.
    return row && row->QuestModel.Get() == season && shownTracks[0] == season->RegularRewardTrack() &&
           shownTracks[1] == season->DeluxeRewardTrack();
}
void SeasonalRewardsPanel::ShowPurchase() const {
    // Setup sets the season only together with the daily quest, so the first test also covers the
    // use of the second pointer.
    const bool isOffered =
        seasonalRewardsQuest && dailySpecialsQuest->SeasonVisible() && seasonalRewardsQuest->IsForSale();
    // Either part may be unset.
    for (const Ref<SceneObject> &part : {deluxePurchaseButton, deluxeUnlockedText})
        if (part)
            part->SetActive(isOffered);
}

// The controller is initialized before it gets its data. Setting dataSet keeps SetupRewardElements
// from handing over the same rows again.
void SeasonalRewardsPanel::SetupSeasonalQuestPanels() {
    scrollController->Initialize();
    CreateData();
    scrollController->SetData(0, scrollContainerData);
    dataSet = true;
}

// Puts the row of tier n at position n, with no gaps, because the rows later use their list index
// as the tier number. A free track up to tier 10 and a paid one up to 12 give 13 rows.
void SeasonalRewardsPanel::CreateData() {
    scrollContainerData.clear();
    // Remembered for ShowsRowsOf, which compares them at the next Setup.
    shownTracks = {seasonalRewardsQuest->RegularRewardTrack(), seasonalRewardsQuest->DeluxeRewardTrack()};
    // A missing track counts as -1, so with both missing the loop doesn't run and the list stays
    // empty.
    const auto maxTier = [](const std::shared_ptr<RewardTrack> &track) { return track ? track->MaxTier() : -1; };
    // A tier's number needn't be its position in the track, so it is looked up. A negative
    // position means that this side has no such tier, and the row gets null there.
    const auto tierOf = [](const std::shared_ptr<RewardTrack> &track, int32_t number) {
        const int32_t position = track ? track->GetTrackIndexFromTier(number) : -1;
        return position < 0 ? nullptr : std::dynamic_pointer_cast<TrackTier>(track->Tracks()[size_t(position)]);
    };
    for (int32_t number = 0; number <= std::max(maxTier(shownTracks[0]), maxTier(shownTracks[1])); ++number) {
        const auto row = std::make_shared<DuoTierContainer>();
        row->QuestModel = seasonalRewardsQuest;
        row->regularReward = tierOf(shownTracks[0], number);
        row->premiumReward = tierOf(shownTracks[1], number);
        scrollContainerData.push_back(row);
    }
}

// The parameter isn't kept for a hidden panel: the postponed call passes an empty one, so even
// "NoRebuild" then rebuilds the list.
void SeasonalRewardsPanel::EnterTab(const std::string &parameter) {
    if (IsActiveAndEnabled())
        SetupRewardElements(parameter);
    else
        pendingSetupRewardElements = true;
}
// Does what EnterTab has put off, once the page has been laid out: before that, the list would scroll to the wrong
// place.
void SeasonalRewardsPanel::OnEnabled() {
    // Clears the request first, so that it runs once. If the panel is hidden again before the
    // frame ends, EnterTab simply puts it off once more.
    if (std::exchange(pendingSetupRewardElements, false))
        Services::Async()->AtEndOfFrame({this, [this] { EnterTab(""); }});
}

// Places the marker and scrolls the list to the tier that the seen progress has reached. Without
// any track there is nothing to place.
void SeasonalRewardsPanel::SetupRewardElements(const std::string &parameter) {
    if (!seasonalRewardsQuest ||
        (!seasonalRewardsQuest->RegularRewardTrack() && !seasonalRewardsQuest->DeluxeRewardTrack()))
        return;
    const int32_t tier = seasonalRewardsQuest->GetTierFromProgress(
        seasonalRewardsQuest->SeasonalQuestItems() - seasonalRewardsQuest->GrantedSeasonalQuestItems(), false);
    const int32_t focus = seasonalRewardsQuest->GetTrackIndexFromTier(tier);
    // The flag holds for one call only. With a focus of 4 the marker goes to 3, and with a focus
    // of 0 it stays at 0.
    const int32_t marker = std::exchange(setMarkerOnPreviousTier, false) ? std::max(focus - 1, 0) : focus;
    // Marker 1 is the gradient's original position. Marker 3 lies two heights below it in y, and
    // marker 0 one height above.
    gradient->SetAnchoredPosition({0, gradientStartY - gradientHeight * float(marker - 1)});
    if (!std::exchange(dataSet, true))
        scrollController->SetData(0, scrollContainerData);
    // The list scrolls to the focus even if the marker was put one tier earlier.
    if (parameter != "NoRebuild")
        scrollController->BuildContainers(0, focus);
}
void SeasonalRewardsPanel::UpdateRewardElements() {
    if (dailySpecialsQuest && dailySpecialsQuest->PlayerFacingState() == DailyState::FTUE)
        dailySpecialsV2MainPopup->SetTrigger("next_tutorial");
    SetupRewardElements("");
}

// Unbinds first, so that binding twice doesn't register the handler twice.
void SeasonalRewardsPanel::Bind() {
    Unbind();
    if (seasonalRewardsQuest)
        seasonalRewardsQuest->onPurchaseComplete.Add({this, &SeasonalRewardsPanel::OnPurchaseComplete});
    // Drops a request made before binding, so SetMarkerOnPreviousTier has to be called after Bind
    // and before the next SetupRewardElements.
    setMarkerOnPreviousTier = false;
}
void SeasonalRewardsPanel::Unbind() {
    // Acts on the season held now, so it must run before Setup replaces that season.
    if (seasonalRewardsQuest)
        seasonalRewardsQuest->onPurchaseComplete.Remove({this, &SeasonalRewardsPanel::OnPurchaseComplete});
}

// --- A tier ---

void SeasonalRewardsTierElement::UpdateDynamicScrollObject(const ScrollItem &data, int index) {
    // Row 0 is the start of the track and shows the hat and the small progress part in place of a
    // number.
    tierNumber->SetText(index == 0 ? "" : ToText(index));
    hatIcon->SetActive(index == 0);
    tierProgressMini->SetActive(index == 0);
    const auto *const row = dynamic_cast<const DuoTierContainer *>(data.get());
    if (!row)
        return;
    // Either side may lack this tier, so the number comes from whichever reward exists, and is 0
    // if neither does.
    tier = row->regularReward ? row->regularReward->tier : row->premiumReward ? row->premiumReward->tier : 0;
    int32_t reached = 0;
    if (SeasonalRewardsMainQuestModel *const season = row->QuestModel.Get()) {
        using Season = SeasonalRewardsMainQuestModel;
        // The row's index doubles as the index under which a claim is stored, which works because
        // CreateData makes one row per tier number.
        regularTier->SetupUI(row->regularReward, season, Season::REGULAR_TRACK_INDEX, index);
        premiumTier->SetupUI(row->premiumReward, season, Season::DELUXE_TRACK_INDEX, index);
        reached =
            season->GetTierFromProgress(season->SeasonalQuestItems() - season->GrantedSeasonalQuestItems(), false);
    }
    // With tier 3 reached, rows 0 to 3 get the background but only rows 0 to 2 the progress part,
    // as the way beyond row 3 isn't complete.
    tierBackground->SetActive(reached >= index);
    tierProgress->SetActive(reached > index);
    tierNumber->SetColor(reached >= index ? tierFull : Color::White);
}

// --- Free or paid reward ---

void SeasonalRewardsElement::OnCreated() {
    // Added once here and not in SetupUI, which can run many times for the same element. The
    // handler works on the tier that was set last.
    claimButton->Clicked.Add({this, &SeasonalRewardsElement::ClaimButtonTapped});
}

bool SeasonalRewardsElement::IsFtue() const {
    const auto *const daily =
        seasonalRewardsModel
            ? dynamic_cast<const DailySpecialsV2MainQuestModel *>(seasonalRewardsModel->DailyQuestModel())
            : nullptr;
    return daily && daily->PlayerFacingState() == DailyState::FTUE;
}

// Binds the element to one reward and derives its state from the season. A side without a reward
// for this tier is hidden as a whole.
void SeasonalRewardsElement::SetupUI(std::shared_ptr<ITrackTier> tierData, SeasonalRewardsMainQuestModel *questModel,
                                     int32_t track, int32_t index) {
    localTierData = std::move(tierData);
    seasonalRewardsModel = questModel;
    trackId = track;
    trackIndex = index;
    Host()->SetActive(bool(localTierData));
    if (!localTierData || !questModel)
        return;
    // SetUIState only ever shows the button, so it has to be hidden before a new state is chosen.
    claimButton->Host()->SetActive(false);
    const bool isClaimed = questModel->HasClaimedReward(trackId, trackIndex);
    // The guide points only at the unclaimed reward of tier 0 while the tutorial runs.
    SetFtueValues(localTierData->tier == 0 && IsFtue() && !isClaimed);
    // A stored claim outranks everything else. A reward that is earned but not available stays
    // locked.
    SetUIState(isClaimed                                                   ? UIState::Claimed
               : localTierData->IsEarned() && localTierData->IsAvailable() ? UIState::Unlocked
                                                                           : UIState::Locked);
}

void SeasonalRewardsElement::SetFtueValues(bool isOn) const {
    if (ftueArrow)
        ftueArrow->SetActive(isOn);
    if (!ftueCanvas)
        return;
    ftueCanvas->SetOverridesSorting(isOn);
    // Climbs up to three parents and stops early at the root. The sorting order is set only if the
    // object found there has the expected name, so a change in the nesting of the rows affects
    // this.
    const Transform *above = GetTransform();
    for (int step = 0; step < 3 && above; ++step)
        above = above->Parent();
    if (above && above->Name() == "Viewport_Vertical")
        ftueCanvas->SetSortingOrder(3);
}

void SeasonalRewardsElement::SetUIState(UIState state) {
    // Indexed by the value of UIState, so both must keep the same order: Claimed is 4 and picks
    // the fifth clip.
    static constexpr std::string_view clips[] = {"SeasonalQuest_Ani_Reward_Locked", "SeasonalQuest_Ani_Reward_Unlock",
                                                 "SeasonalQuest_Ani_Reward_Unlocked", "SeasonalQuest_Ani_Reward_Claim",
                                                 "SeasonalQuest_Ani_Reward_Claimed"};
    for (size_t slot = 0; slot < rewardElements.size(); ++slot) {
        const RewardElement &shown = rewardElements[slot];
        // Slots without a reward are hidden, and rewards beyond the last slot aren't shown.
        const bool isThere = slot < localTierData->rewards.size();
        shown.container->SetActive(isThere);
        if (!isThere)
            continue;
        const RewardModel &reward = localTierData->rewards[slot];
        IRewardStrategy *const strategy = FindRewardStrategy(reward.Key);
        if (!strategy)
            continue;
        // Each image keeps its own entry in the map, created at its first use.
        icons[shown.Image.Get()].Load(shown.Image.Get(), strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON));
        if (const auto granted = strategy->Generate(reward.Quantity, true))
            shown.Text->SetText(RewardFormatter::GetRewardAmount(*granted, true, false));
    }
    animationComponent->Play(clips[size_t(state)]);
    if (state == UIState::Unlocked)
        claimButton->Host()->SetActive(true);
    cachedUIState = state;
}

// The claim is stored first, so that nothing is paid twice if a reward fails or the game ends in the middle.
void SeasonalRewardsElement::ClaimButtonTapped() {
    // Tests the stored claim again, so a second tap on the same reward does nothing.
    if (!localTierData || !seasonalRewardsModel || seasonalRewardsModel->HasClaimedReward(trackId, trackIndex))
        return;
    claimButton->Host()->SetActive(false);
    SetUIState(UIState::Claimed);
    seasonalRewardsModel->MarkClaimReward(trackId, trackIndex);
    // A tier that was collected before is not collected twice.
    if (localTierData->IsEarned() && !localTierData->IsCollected())
        localTierData->Collect();
    if (localTierData->tier == 0 && IsFtue())
        SetFtueValues(false);
    // Track and index together form the key: track 1 with index 4 gives "1_4", which keeps the two
    // sides of a tier apart.
    seasonalRewardsModel->Pay(Format("{0}_{1}", trackId, trackIndex), localTierData->rewards);
    const ServiceRef<IRewardFlowManager> flow;
    const IRewardFlowManager::Sources sources{seasonalRewardsModel.Get()};
    // The tutorial goes on only after the reward popup is done, or at once if there is nothing to
    // show.
    if (flow->HasRewards(sources))
        flow->ShowPopup(sources, {.onComplete = {this, &SeasonalRewardsElement::GoOnWithGuide}});
    else
        GoOnWithGuide();
}
// Outside the tutorial the popup isn't even looked up, and nothing happens.
void SeasonalRewardsElement::GoOnWithGuide() const {
    const auto *const popup = IsFtue() ? GetComponentInParent<DailySpecialsV2MainPopup>(true) : nullptr;
    if (popup)
        popup->SetTrigger("next_tutorial");
}

// --- Descriptions ---

void SeasonalRewardsTopContainer::Describe(TypeDescription<SeasonalRewardsTopContainer> type) {
    using Self = SeasonalRewardsTopContainer;
    // Lists only the references to scene parts. State such as promoteTier and the running routine
    // is left out, as the code sets it itself.
    type.Base<QuestComponent>()
        .Fields<&Self::seasonalProgressRoot, &Self::title, &Self::progressText, &Self::seasonTier, &Self::seasonEndsIn,
                &Self::progressFill, &Self::rewardContainer, &Self::animPipDestination>();
}
void SeasonalRewardsPanel::Describe(TypeDescription<SeasonalRewardsPanel> type) {
    using Self = SeasonalRewardsPanel;
    // UpdateRewardElements is listed as well, because buttons call it.
    type.Base<QuestComponent>()
        .Fields<&Self::dailySpecialsV2MainPopup, &Self::deluxePurchaseButton, &Self::deluxeUnlockedText,
                &Self::scrollController, &Self::gradient, &Self::rewardUnavailableContainer, &Self::rewardContainer>()
        .Methods<&Self::UpdateRewardElements>();
}
void SeasonalRewardsTierElement::Describe(TypeDescription<SeasonalRewardsTierElement> type) {
    using Self = SeasonalRewardsTierElement;
    type.Base<AbstractDynamicScrollObject>()
        .Fields<&Self::tierNumber, &Self::regularTier, &Self::premiumTier, &Self::tierBackground,
                &Self::tierProgressMini, &Self::tierProgress, &Self::tierFull, &Self::hatIcon>();
}
void SeasonalRewardsElement::RewardElement::Describe(TypeDescription<RewardElement> type) {
    type.Field<&RewardElement::container>("container")
        .Field<&RewardElement::Image>("Image")
        .Field<&RewardElement::Text>("Text");
}
void SeasonalRewardsElement::Describe(TypeDescription<SeasonalRewardsElement> type) {
    using Self = SeasonalRewardsElement;
    // The tier data, the season and the icons are missing here because SetupUI and SetUIState fill
    // them.
    type.Base<RectComponent>()
        .Fields<&Self::animationComponent, &Self::claimButton, &Self::rewardElements, &Self::ftueCanvas,
                &Self::ftueArrow>();
}
DESCRIBED_TYPE(SeasonalRewardsTopContainer, "Tarrowby.SeasonalRewardsTopContainer")
DESCRIBED_TYPE(SeasonalRewardsPanel, "Tarrowby.SeasonalRewardsPanel")
DESCRIBED_TYPE(SeasonalRewardsTierElement, "Tarrowby.SeasonalRewardsTierElement")
DESCRIBED_TYPE(SeasonalRewardsElement, "Tarrowby.SeasonalRewardsElement")

}
