/*
 * Runs the big reward screen from setup to closing. Setup merges and sorts the rewards, then
 * prepares either a closed chest or, if the chest is skipped, the rewards themselves. A tap, the
 * back button or a timer leads to OnButtonTap, which opens a closed chest and otherwise closes the
 * popup. While the chest opens, it calls back to start the effects, send the rewards out and
 * enable input again. Close sends the rewards to their counters, and the popup really closes when
 * the last one arrives. Since callbacks can come late, several steps check isFlyingOff and do
 * nothing once closing has begun.
 */
#include "Game/Rewards/Flows/MajorRewardFlowPopup.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Player/Boosters.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

// Text keys for the translation service. The two titles are defaults that the reward data may
// replace; the button and disclaimer keys are fixed.
static constexpr std::string_view DEFAULT_CONTAINER_SCREEN_TITLE_TEXT_KEY = "congratulations";
static constexpr std::string_view DEFAULT_REWARDS_SCREEN_TITLE_TEXT_KEY = "all_yourRewards";
static constexpr std::string_view OPEN_CONTAINER_TEXT_KEY = "all_tapToOpen";
static constexpr std::string_view CLAIM_REWARDS_TEXT_KEY = "all_tapToClaim";
static constexpr std::string_view DISCLAIMER_TEXT_KEY = "swapped_rewards_disclaimer";
static constexpr std::string_view CONTAINER_TWEEN_SHOW_TRIGGER = "ShowEvent";

// Used for reward views and disclaimer rows alike. The view may be inactive until now, either as a
// spare from an earlier opening or as a copy of a hidden template.
static void ShowRewardOn(RewardItem &view, const Norvex::RewardModel &reward) {
    view.Host()->SetActive(true);
    view.SetupAndAutoDetectRewardType(reward);
    view.UpdateView(true, RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable);
}

// Waits for the delay, then changes alpha. The sequence is not kept, so a running fade has to be
// stopped through the group itself, as ResetContainerVfx does.
static void FadeGroup(CanvasGroup *group, float alpha, float seconds, float delay = 0) {
    TweenSequence().AppendInterval(delay).Append(TweenStep::Change(group, "alpha", alpha, seconds));
}

// An override in the data beats the count. Otherwise 0 or 1 reward gives Tiny, 2 to 5 Small, 6 to
// 9 Medium, and 10 or more Large.
MajorRewardFlowPopup::VFXLevel MajorRewardFlowPopup::GetVfxLevel(const Norvex::RewardSetData &data,
                                                                 size_t rewardCount) {
    if (data.vfxOverride != VFXLevel::None)
        return data.vfxOverride;
    if (rewardCount < 2)
        return VFXLevel::Tiny;
    if (rewardCount < 6)
        return VFXLevel::Small;
    return rewardCount < 10 ? VFXLevel::Medium : VFXLevel::Large;
}

// The default is static, so the returned reference stays valid after the call even when the
// configuration has no data.
const Norvex::RewardSetData &MajorRewardFlowPopup::RewardSetData() const {
    static const Norvex::RewardSetData DefaultRewardSetData;
    const Norvex::RewardSetData *own = Config().RewardSetData().get();
    return own ? *own : DefaultRewardSetData;
}

// --- Setting up ---

bool MajorRewardFlowPopup::Setup() {
    // Leaves before any state is touched, so a refused setup changes nothing.
    if (Config().Rewards().empty())
        return false;
    // The same popup can be opened again, so whatever the last opening left behind is reset first.
    // Input stays off until OnShowComplete.
    isFlyingOff = false;
    SetInputEnabled(false);
    containerManager->HideAllContainers();
    customVfxManager->HideAllCustomVfx();
    rewardCanvasGroup->SetAlpha(0);
    disclaimerPanel->SetActive(false);
    openGiftAutoDelay.reset();

    mergedRewards = RewardFlowDataUtil::MergeSameKey(RewardFlowDataUtil::GetShowableRewards(Config().Rewards()));
    // Entries without a reward must go before the loop below dereferences them.
    std::erase_if(mergedRewards, [](const auto &entry) { return !entry->Reward; });
    Norvex::RewardModels rewards;
    for (const auto &entry : mergedRewards)
        rewards.push_back(*entry->Reward);
    // The sort is stable: rewards with an equal sorting order keep the order they had after
    // merging.
    std::ranges::stable_sort(rewards, {}, [](const auto &reward) { return Boosters::SortingOrder(reward.Key); });

    const Norvex::RewardSetData &data = RewardSetData();
    // Counts the merged rewards, so two entries with the same key make one reward and normally
    // skip the chest. A forced skip wins over alwaysUseContainer.
    skipContainer = data.forceSkipContainer || (!data.alwaysUseContainer && rewards.size() == 1);
    // SingleReward applies only when the chest is skipped because there is one reward; vfxOverride
    // is not consulted then. A forced skip with 7 rewards still gets Medium by count.
    vfxLevel = skipContainer && !data.forceSkipContainer ? VFXLevel::SingleReward : GetVfxLevel(data, rewards.size());
    useContainerTween = !skipContainer && data.ShouldContainerTween();
    showTriggerHash = useContainerTween ? CONTAINER_TWEEN_SHOW_TRIGGER : SHOW_TRIGGER;
    // Without a chest the views fade in at once. With one they stay at alpha 0 until TweenRewards.
    SetupRewards(rewards, skipContainer);
    customVfxManager->Setup(data, vfxLevel);
    if (skipContainer) {
        // With a chest, the disclaimer waits for OnOpenContainerAnimComplete, so it does not give
        // away the contents.
        ShowDisclaimerIfNeeded(mergedRewards);
        SetupRewardsScreen(data);
    } else {
        SetupContainerScreen(data);
    }
    onSetupWithConfig.Invoke(Value::Box(AbstractPopup::Config()));
    return true;
}

void MajorRewardFlowPopup::SetupRewards(const Norvex::RewardModels &rewards, bool fadeIn) {
    // At most MAX_REWARDS are shown: of 30 rewards, the first 24 in sorted order get a view.
    numRewardsToDisplay = std::min(rewards.size(), MAX_REWARDS);
    // Entry n - 1 holds the grid for n rewards, so 3 rewards use entry 2. With no rewards, or more
    // rewards than entries, the default grid is used; the check for empty also keeps the index
    // from wrapping below zero.
    const bool hasOwnLayout = !rewards.empty() && rewardLayoutSettings.size() >= rewards.size();
    const RewardLayoutSetting &layout =
        hasOwnLayout ? rewardLayoutSettings[numRewardsToDisplay - 1] : defaultLayoutSettings;
    // Views are only added, never removed. Those beyond the current number are switched off in the
    // loop below and reused later.
    while (rewardViews.size() < numRewardsToDisplay)
        rewardViews.emplace_back(Instantiate(rewardViewTemplate, rewardContainer.Get()));

    for (size_t i = 0; i < rewardViews.size(); ++i) {
        RewardItem &view = *rewardViews[i];
        if (i >= numRewardsToDisplay) {
            view.Host()->SetActive(false);
            continue;
        }
        ShowRewardOn(view, rewards[i]);
        view.LayoutElement()->SetEnabled(true);
        view.LayoutElement()->SetLength(RectTransform::Axis::Horizontal, {.minimum = float(layout.rewardMinSize.x)});
        view.LayoutElement()->SetLength(RectTransform::Axis::Vertical, {.minimum = float(layout.rewardMinSize.y)});
        view.CanvasGroup()->SetAlpha(0);
        view.ResetTransform();
        if (fadeIn)
            FadeGroup(view.CanvasGroup(), 1, 0.5f);
    }
    rewardsFlowLayout->SpacingX = layout.spacing.x;
    rewardsFlowLayout->SpacingY = layout.spacing.y;
    rewardsFlowLayout->maxColumn = layout.maxColumns;
    Layout::MarkForRebuild(rewardContainer.Get());
}

// Leaves opened false, so the next OnButtonTap opens the chest instead of closing the popup.
void MajorRewardFlowPopup::SetupContainerScreen(const Norvex::RewardSetData &data) {
    opened = false;
    SetText(*titleText, DEFAULT_CONTAINER_SCREEN_TITLE_TEXT_KEY, data.containerScreenTitleTextKey,
            data.ContainerScreenTitleArgs);
    SetSubtitleText(data.containerScreenSubtitleTextKey, data.ContainerScreenSubtitleArgs);
    // Only stored here. The countdown starts in OnShowComplete, so the time the popup takes to
    // move in does not count.
    if (data.autoOpen)
        openGiftAutoDelay = data.autoOpenDelaySeconds;
    buttonText->SetText(data.autoOpen ? "" : Services::Translation()->Translate(OPEN_CONTAINER_TEXT_KEY));
    childContainer->SetOffsetMin(Vector2::Zero);
    childContainer->SetOffsetMax(Vector2::Zero);
    childContainer->SetLocalScale(Vector3::One);
    containerManager->Setup(data, Delegate(this, &MajorRewardFlowPopup::ShowContainerVfx),
                            Delegate(this, &MajorRewardFlowPopup::TweenRewards));
}

// Reached from Setup when there is no chest, or from TweenRewards once it opens. With opened set,
// the next tap claims the rewards.
void MajorRewardFlowPopup::SetupRewardsScreen(const Norvex::RewardSetData &data) {
    opened = true;
    SetText(*titleText, DEFAULT_REWARDS_SCREEN_TITLE_TEXT_KEY, data.rewardsScreenTitleTextKey,
            data.RewardsScreenTitleArgs);
    SetSubtitleText(data.rewardsScreenSubtitleTextKey, data.RewardsScreenSubtitleArgs);
    buttonText->SetText(Services::Translation()->Translate(CLAIM_REWARDS_TEXT_KEY));
    // Shows the group as a whole. Each view has its own alpha as well, which starts at 0 and is
    // faded in separately.
    rewardCanvasGroup->SetAlpha(1);
}

// Arguments are used only together with an override key; the default text is always translated
// without them.
void MajorRewardFlowPopup::SetText(Label &label, std::string_view defaultKey, const std::string &overrideKey,
                                   const Arguments &args) {
    const auto texts = Services::Translation();
    if (overrideKey.empty() || args.empty())
        return label.SetText(texts->Translate(overrideKey.empty() ? defaultKey : overrideKey));
    std::vector<std::string> words;
    for (const Value &argument : args)
        words.push_back(Convert<std::string>(argument));
    const std::vector<FormatArgument> list(words.begin(), words.end());
    label.SetText(texts->TranslateWith(overrideKey, list));
}

// The rewards change position to make room for a subtitle. The empty default key passed to SetText
// is never used, since key is not empty there.
void MajorRewardFlowPopup::SetSubtitleText(const std::string &key, const Arguments &args) {
    rewardContainer->SetAnchoredPosition(key.empty() ? rewardContainerDefaultPos : rewardContainerSubtitlePos);
    if (key.empty())
        subtitleText->SetText("");
    else
        SetText(*subtitleText, {}, key, args);
}

// Collects the originals of all replaced rewards and merges them by key, so each key gets one row.
// Without any, the panel is hidden.
void MajorRewardFlowPopup::ShowDisclaimerIfNeeded(const RewardList &rewards) {
    Norvex::RewardModels replaced;
    for (const auto &entry : rewards) {
        if (entry->originalRewards)
            replaced.insert(replaced.end(), entry->originalRewards->begin(), entry->originalRewards->end());
    }
    disclaimerPanel->SetActive(!replaced.empty());
    if (replaced.empty())
        return;
    // Rows from an earlier call would otherwise stand beside the new ones.
    DestroyDisclaimerItems();
    // The template itself stays hidden; ShowRewardOn switches on each copy.
    defaultSwappedRewardItem->Host()->SetActive(false);
    disclaimerText->SetText(Services::Translation()->Translate(DISCLAIMER_TEXT_KEY));
    for (const Norvex::RewardModel &reward : NestedPayoutUtil::MergeSameKey(replaced)) {
        RewardItem *row = Instantiate(defaultSwappedRewardItem, defaultSwappedRewardItem->GetTransform()->Parent());
        ShowRewardOn(*activeDisclaimerItems.emplace_back(row), reward);
    }
}

void MajorRewardFlowPopup::DestroyDisclaimerItems() {
    // The list is emptied before the rows are destroyed, so a second call finds nothing to
    // destroy.
    for (const Ref<RewardItem> &row : std::exchange(activeDisclaimerItems, {}))
        Destroy(row->Host());
}

// --- Showing and opening ---

void MajorRewardFlowPopup::Display() {
    BasePopup::Display();
    Services::Event()->Dispatch<UnifiedRewardPopupDisplayed>();
}

// Lets the chest fly in, so that it lands just before the popup has finished moving in.
void MajorRewardFlowPopup::TweenContainer() {
    if (!useContainerTween || !containerManager->ActiveContainer())
        return;
    const AnimatorStateInfo showing = GetComponent<Animator>()->CurrentState();
    // The time left in the current state, less 0.05 seconds. A state of 0.8 seconds that is a
    // quarter through has 0.6 left, so the flight takes 0.55.
    containerManager->ActiveContainer()->TweenToOrigin(showing.length * (1 - showing.normalizedTime) - 0.05f);
}

void MajorRewardFlowPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    // If closing began while the popup was still moving in, input must stay off and no new timer
    // may start.
    if (isFlyingOff)
        return;
    // No chest will call for the effects, so they start here.
    if (skipContainer)
        ShowContainerVfx();
    else if (containerManager->ActiveContainer())
        containerManager->ActiveContainer()->AnimateIdle();
    SetInputEnabled(true);
    SetupAutoContinue(openGiftAutoDelay);
}

void MajorRewardFlowPopup::SetInputEnabled(bool value) { tapToContinueButton->SetInteractable(value); }

// Stops the previous timer first, so at most one is pending. Without a value it waits
// MAX_WAIT_TIME_SECONDS.
void MajorRewardFlowPopup::SetupAutoContinue(std::optional<float> seconds) {
    CleanupAutoContinue();
    autoContinueRoutine = Services::Async()->AfterDelay(seconds.value_or(MAX_WAIT_TIME_SECONDS),
                                                        Delegate(this, &MajorRewardFlowPopup::OnButtonTap));
}

void MajorRewardFlowPopup::OnButtonTap() {
    if (opened)
        return Close();
    OpenContainer();
    // Replaces the old timer. If the player taps before an automatic opening is due, the old timer
    // would otherwise fire later and count as the second tap.
    SetupAutoContinue({});
}

// Ignored while input is off, such as during the opening of the chest.
void MajorRewardFlowPopup::OnAndroidBackButton() {
    if (!tapToContinueButton->IsInteractable())
        return;
    if (!opened && Services::Popup()->CurrentPopup() == this)
        OnButtonTap();
    else
        BasePopup::OnAndroidBackButton();
}

void MajorRewardFlowPopup::OpenContainer() {
    // With no chest to call back, both steps are done here directly, and input stays on.
    if (!containerManager->ActiveContainer()) {
        ShowContainerVfx();
        return TweenRewards();
    }
    // opened is still false until TweenRewards, so another tap now would open the chest again.
    // This must come before AnimateOpen: a chest that completes at once would otherwise have its
    // enabling of input undone.
    SetInputEnabled(false);
    containerManager->ActiveContainer()->AnimateOpen(
        Delegate(this, &MajorRewardFlowPopup::OnOpenContainerAnimComplete));
    onGiftOpen.Invoke();
}

void MajorRewardFlowPopup::OnOpenContainerAnimComplete() {
    if (isFlyingOff)
        return;
    ShowDisclaimerIfNeeded(mergedRewards);
    SetInputEnabled(true);
}

void MajorRewardFlowPopup::TweenRewards() {
    if (isFlyingOff)
        return;
    SetupRewardsScreen(RewardSetData());
    const auto *active = containerManager->ActiveContainer();
    // Without an active chest, the rewards start from the place of the default one. If that is
    // missing too, they are not moved to a start position.
    const auto *chest = active ? active : containerManager->DefaultContainer();
    for (size_t i = 0; i < numRewardsToDisplay; ++i) {
        RewardItem &view = *rewardViews[i];
        if (chest)
            view.ApplyTransformToTweener(*chest->RewardStartPos());
        // The fades all begin together, while the flights are staggered: with a delay of 0.05, the
        // third reward sets off after 0.1 seconds.
        FadeGroup(view.CanvasGroup(), 1, 0.1f, 0.03f);
        view.TweenToRoot(rewardTweenDuration, rewardTweenDelay * float(i));
    }
}

void MajorRewardFlowPopup::ShowContainerVfx() {
    // The popup's own override beats the level worked out in Setup, which is computed anew for
    // each opening.
    if (vfxLevelOverride != VFXLevel::None)
        vfxLevel = vfxLevelOverride;
    // ResetContainerVfx leaves these groups at alpha 0, so effects switched on below would not be
    // seen without this.
    for (const Ref<CanvasGroup> &group : VfxCanvasGroups)
        group->SetAlpha(1);
    // The sound is optional; Tiny and Small pass none and stay silent.
    const auto play = [](const Effects &effects, const Ref<Norvex::SoundDefinition> &sound = nullptr) {
        if (sound)
            Services::Sound()->PlaySound(sound.Get());
        for (const Ref<SceneObject> &effect : effects)
            effect->SetActive(true);
    };
    switch (vfxLevel) {
    case VFXLevel::Tiny:
        return play(TinyVfx);
    case VFXLevel::Small:
        return play(SmallVfx);
    case VFXLevel::Medium:
        return play(MediumVfx, mediumSfx);
    case VFXLevel::Large:
        return play(LargeVfx, bigSfx);
    case VFXLevel::Sale:
        return play(SaleVfx, saleSfx);
    case VFXLevel::SingleReward:
        return play(SingleVfx, smallSfx);
    case VFXLevel::Custom:
        // The effect was prepared by customVfxManager during Setup and may be absent.
        if (SceneObject *effect = customVfxManager->ActiveCustomVfx())
            effect->SetActive(true);
        return;
    case VFXLevel::None:
        return;
    }
}

// --- Closing ---

const Transform &MajorRewardFlowPopup::HudTargetOf(const std::string &rewardKey) const {
    if (rewardKey == Store::Currencies::COINS)
        return *coinRewardTarget;
    return rewardKey == Store::Currencies::HEARTS || rewardKey == "UnlimitedLives" ? *heartRewardTarget
                                                                                   : *genericRewardTarget;
}

void MajorRewardFlowPopup::Close() {
    // Only the first call on an open popup gets through. The flag stays set until the next Setup,
    // so taps or timers during the flight cannot start it twice.
    if (!IsOpen() || std::exchange(isFlyingOff, true))
        return;
    containerManager->Cleanup();
    CleanupAutoContinue();
    SetInputEnabled(false);
    // With no rewards there is no arrival to wait for.
    if (numRewardsToDisplay == 0)
        return FinishClosing();
    for (size_t i = 0; i < numRewardsToDisplay; ++i) {
        RewardItem &view = *rewardViews[i];
        // All flights last equally long and start one after another, so the last view arrives last
        // and closes the popup. With the default times, three rewards take 0.1 + 0.4 = 0.5
        // seconds.
        const Action onArrival =
            i + 1 == numRewardsToDisplay ? Action(this, &MajorRewardFlowPopup::FinishClosing) : Action();
        // The reward may still be flying out of the chest.
        view.KillTweens();
        // The fade in may not have finished.
        view.CanvasGroup()->SetAlpha(1);
        view.TweenToTransform(HudTargetOf(view.Key()), rewardTweenToHudDuration, rewardTweenDelay * float(i),
                              onArrival);
    }
    // The duration also serves as the delay, so the effects begin to fade when the first reward
    // lands. The fade can outlast the popup; ResetContainerVfx then stops it.
    for (const Ref<CanvasGroup> &group : VfxCanvasGroups)
        FadeGroup(group.Get(), 0, rewardTweenToHudDuration, rewardTweenToHudDuration);
}

// The only place that calls the base Close, which keeps the popup open during the flights.
void MajorRewardFlowPopup::FinishClosing() {
    BasePopup::Close();
    Services::Event()->Dispatch<UnifiedRewardPopupCompleteEvent>();
}

// The base class comes last: it closes the popup, which may be opened again within that call.
void MajorRewardFlowPopup::OnHideComplete() {
    DestroyDisclaimerItems();
    if (auto *chest = containerManager->ActiveContainer())
        chest->KillTween();
    // The views are reused, so no flight may run on into the next opening.
    for (const Ref<RewardItem> &view : rewardViews)
        view->KillTweens();
    ResetContainerVfx();
    onHideComplete.Invoke();
    BasePopup::OnHideComplete();
}

// The check of IsOpen matters if the popup is open again when the event arrives: its new timer and
// effects must be left alone. The base class receives the event in either case.
void MajorRewardFlowPopup::OnPopupClosedEvent(Norvex::PopupClosedEvent &event) {
    // A popup that was closed by force must not go on by itself later.
    if (event.Popup == this && !IsOpen()) {
        CleanupAutoContinue();
        ResetContainerVfx();
    }
    BasePopup::OnPopupClosedEvent(event);
}

void MajorRewardFlowPopup::ResetContainerVfx() {
    for (const Ref<CanvasGroup> &group : VfxCanvasGroups) {
        // Must come before alpha is set, or a running fade would raise or change it again.
        KillTweens(group.Get());
        group->SetAlpha(0);
    }
    for (const Effects *effects : {&LargeVfx, &MediumVfx, &SmallVfx, &TinyVfx, &SingleVfx, &SaleVfx}) {
        for (const Ref<SceneObject> &effect : *effects)
            effect->SetActive(false);
    }
    // Custom effects are not in the lists above; their manager hides them.
    customVfxManager->HideAllCustomVfx();
}

void RewardLayoutSetting::Describe(TypeDescription<RewardLayoutSetting> type) {
    type.Fields<&RewardLayoutSetting::rewardMinSize, &RewardLayoutSetting::maxColumns, &RewardLayoutSetting::spacing>();
}
// Lists the fields and methods that the type description knows. State of a single opening, such as
// opened, isFlyingOff and mergedRewards, is left out.
void MajorRewardFlowPopup::Describe(TypeDescription<MajorRewardFlowPopup> type) {
    using Self = MajorRewardFlowPopup;
    type.Base<BasePopup>()
        .Fields<&Self::titleText, &Self::subtitleText, &Self::buttonText, &Self::tapToContinueButton,
                &Self::disclaimerPanel, &Self::defaultSwappedRewardItem, &Self::disclaimerText, &Self::rewardContainer,
                &Self::rewardCanvasGroup, &Self::rewardContainerDefaultPos, &Self::rewardContainerSubtitlePos,
                &Self::rewardViews, &Self::rewardViewTemplate, &Self::rewardTweenDuration,
                &Self::rewardTweenToHudDuration, &Self::rewardTweenDelay, &Self::rewardsFlowLayout,
                &Self::defaultLayoutSettings, &Self::rewardLayoutSettings, &Self::genericRewardTarget,
                &Self::coinRewardTarget, &Self::heartRewardTarget, &Self::containerManager, &Self::customVfxManager,
                &Self::childContainer, &Self::vfxLevelOverride, &Self::VfxCanvasGroups, &Self::LargeVfx,
                &Self::MediumVfx, &Self::SmallVfx, &Self::TinyVfx, &Self::SingleVfx, &Self::SaleVfx, &Self::mediumSfx,
                &Self::bigSfx, &Self::saleSfx, &Self::smallSfx, &Self::onSetupWithConfig, &Self::onGiftOpen,
                &Self::onHideComplete>()
        .Methods<&Self::OnButtonTap, &Self::TweenContainer, &Self::SetInputEnabled>();
}
DESCRIBED_TYPE(MajorRewardFlowPopup, "Tarrowby.MajorRewardFlowPopup")

}
