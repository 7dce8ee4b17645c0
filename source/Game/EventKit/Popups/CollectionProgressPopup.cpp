/*
 * Shows the progress of a quest for pieces as a bar with a pointer and one marker for each
 * sub-quest. Initialize reads the amounts, places the markers, and translates the old and new
 * progress into two places on the bar; once the popup is visible, RunMeterAnimations moves from
 * one to the other and sets off each marker it passes. The markers' segmentPercent ties this
 * together: PopulateMeterItems sets it, and both GetProgressForUI and the animation depend on it.
 * Reading the old progress also marks it as seen, so the order of the calls matters.
 */
#include "Game/EventKit/Popups/CollectionProgressPopup.h"

#include "Game/Debug/IDebugService.h"
#include "Game/EventKit/Quests/BaseQuestModel.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

// Places on the meter that differ by no more than this count as the same.
static constexpr float tolerance = 0.00001f;

// The bar grows by adding 0.01 again and again, so rounding may leave it a hair short of a marker.
static bool IsAtLeast(float value, float other) { return value >= other - tolerance; }

// --- The marker of a milestone ---

void CollectionProgressMeterItem::OnCreated() {
    AbstractBindableComponent::OnCreated();
    GetTransform()->SetParent(parentTransform.Get(), true);
    GetTransform()->SetLocalScale(Vector3::One);
    // Remembered because SetLastItem moves the container, and Show has to undo that when the
    // marker is used again.
    iconPosition = IconContainer->GetTransform()->LocalPosition();
}

// Adds to the present position, so the marker must be put back to the start before each call. On a
// parent 400 wide, 0.25 moves it by 100.
void CollectionProgressMeterItem::Offset(float offsetPercent) {
    const Vector3 way(offsetPercent * parentTransform->Rect().width, 0);
    GetTransform()->SetLocalPosition(GetTransform()->LocalPosition() + way);
}

void CollectionProgressMeterItem::SetLastItem() { IconContainer->GetTransform()->SetLocalPosition(lastItemPosition); }

void CollectionProgressMeterItem::Show(bool withLine) {
    Host()->SetActive(true);
    IconContainer->SetActive(true);
    IconContainer->GetTransform()->SetLocalPosition(iconPosition);
    hashLine->Host()->SetActive(withLine);
}

void CollectionProgressMeterItem::ShowGoal(int32_t amount, bool isReached) {
    Amount->SetText(ToText(amount));
    Checkmark->Host()->SetActive(isReached);
}

void CollectionProgressMeterItem::HideIcon() {
    // Makes the answer to any load still under way outdated, so it can't bring the icon back.
    ++iconRequest;
    Icon->Host()->SetActive(false);
}

// Hides the old icon until the new one is loaded: it may be that of another event.
void CollectionProgressMeterItem::LoadIcon(const WeakReference &picture) {
    HideIcon();
    Services::Asset()->Load<Sprite>(picture)->WithValue({this, [this, own = iconRequest](const Ref<Sprite> &sprite) {
                                                             // Of several loads, only the latest may show its
                                                             // picture, in whatever order they finish.
                                                             if (own == iconRequest)
                                                                 ShowIcon(sprite.Get());
                                                         }});
}

void CollectionProgressMeterItem::ShowIcon(Sprite *sprite) {
    Icon->Host()->SetActive(true);
    Icon->SetSprite(sprite);
    // White leaves the picture's own colours unchanged; without a picture, the icon turns black.
    Icon->SetColor(sprite ? Color::White : Color::Black);
    Icon->GetTransform()->SetLocalScale(Vector3::One);
}

void CollectionProgressMeterItem::PlayFX() {
    if (!Host()->IsActiveInHierarchy())
        return;
    if (particles)
        particles->Play();
    if (iconAnimationComponent)
        iconAnimationComponent->Play();
    if (soundDefinition && Services::Sound())
        Services::Sound()->PlaySound(soundDefinition.Get(), 0.5f);
    // The checkmark appears through a routine, 0.36 seconds after the other effects start.
    StartRoutine(ShowCheckmark());
}

Routine CollectionProgressMeterItem::ShowCheckmark() {
    co_await WaitForSeconds(0.36f);
    Checkmark->Host()->SetActive(true);
    if (checkmarkAnimationComponent)
        checkmarkAnimationComponent->Play();
}

// --- Filling the popup ---

void CollectionProgressEventPopup::OnCreated() {
    EventPopup::OnCreated();
    meterItem->Host()->SetActive(false);
}

int32_t CollectionProgressEventPopup::Amount() const {
    // The cast to a reference throws if the quest doesn't count pieces.
    return dynamic_cast<const IQuestForPieces &>(*questModel).Amount();
}

std::vector<CollectionProgressEventPopup::Milestone> CollectionProgressEventPopup::FindMilestones() const {
    std::vector<Milestone> found;
    const ServiceRef<IQuestModelManager> quests;
    for (const std::string &id : questModel->SubQuestIds()) {
        const auto quest = quests ? dynamic_cast<BaseQuestModel *>(quests->GetById(id)) : nullptr;
        const auto pieces = dynamic_cast<IQuestForPieces *>(quest);
        if (!pieces)
            return {};
        // All or nothing: one sub-quest that is missing or doesn't count pieces makes the list
        // empty, and Initialize then leaves the popup unfilled.
        found.push_back({quest, pieces});
    }
    return found;
}

void CollectionProgressEventPopup::TakeAmounts() {
    // Progress is a share of the whole: 0.35 of 40 pieces is 14. Rounding catches products that
    // fall just below the whole number.
    currentProgressAmount = Math::RoundToInt(questModel->Progress() * float(Amount()));
    lastProgressAmount =
        std::min(Math::RoundToInt(questModel->LastProgress() * float(Amount())), currentProgressAmount);
    // Must come after LastProgress has been read above, since it overwrites the old value.
    questModel->RefreshLastProgress();
}

void CollectionProgressEventPopup::Initialize() {
    questModel = &dynamic_cast<BaseQuestModel &>(*Model());
    milestones = FindMilestones();
    if (milestones.empty())
        return;
    // Asked first, since TakeAmounts marks the progress as seen.
    const bool isComplete = questModel->PreviouslyCompleted();
    TakeAmounts();
    PopulateTexts();
    // Has to precede GetProgressForUI, which reads the places of the markers.
    PopulateMeterItems();
    animateProgressFrom = GetProgressForUI(false);
    // A quest that was completed before fills the bar, whatever its sub-quests say.
    animateProgressTo = isComplete ? 1 : GetProgressForUI(true);
    // Keeps the bar from starting beyond its goal.
    animateProgressFrom = std::min(animateProgressFrom, animateProgressTo);
    // The board statistic also counts pieces from before this quest. If it stands at 130 and 14
    // belong to the quest, the start amount is 116.
    debugQuestStartAmount = BoardStatistic() - currentProgressAmount;
    UpdateProgressBarAndPointer(animateProgressFrom);
}

void CollectionProgressEventPopup::PopulateTexts() {
    UpdateQuestTimer();
    pointer->SetAmount(float(std::clamp(lastProgressAmount, 0, Amount())));
}

void CollectionProgressEventPopup::UpdateQuestTimer() {
    if (questModel && timerText)
        timerText->SetText(TimeFormat::MillisecondsToHumanReadable(questModel->TimeLeft(), TimePrecision::Days));
}

void CollectionProgressEventPopup::UpdateProgressBarAndPointer(float progress) {
    pointer->SetProgressBar(progress);
    pointer->Offset(progress);
}

float CollectionProgressEventPopup::GetSubQuestMeterOffset(const IQuestForPieces &, int32_t index, int32_t,
                                                           int32_t) const {
    // The index counts from 1 here: four milestones lie at 0.25, 0.5, 0.75 and 1, regardless of
    // their amounts.
    return float(index) / float(milestones.size());
}

float CollectionProgressEventPopup::MeterPositionOf(size_t index, int32_t soFar, int32_t total, float previous) const {
    const float offset = GetSubQuestMeterOffset(*milestones[index].pieces, int32_t(index) + 1, soFar, total);
    if (index + 1 == milestones.size() || debunchingDistance <= tolerance)
        return offset;
    const float gap = index == 0 ? debunchingDistance * 0.75f : debunchingDistance;
    // With a debunching distance, the offset applies to what is left of the bar after the previous
    // marker, and the distance is the least gap. For offsets of 0.25, 0.5 and 0.75 and a distance
    // of 0.1, the markers lie at 0.25, 0.625 and about 0.906; the last one keeps its plain offset.
    return std::max(previous + (1 - previous) * offset, previous + gap);
}

void CollectionProgressEventPopup::PopulateMeterItems() {
    // The template is active while it is copied and its position is read; the end of the method
    // hides it again.
    meterItem->Show(false);
    // Markers from an earlier filling are used again, and only those still needed are created.
    while (meterItems.size() < milestones.size())
        meterItems.emplace_back(Instantiate(meterItem, GetTransform()));

    int32_t total = 0;
    for (const Milestone &milestone : milestones)
        total += milestone.pieces->Amount();
    int32_t soFar = 0;
    float previous = 0;
    for (size_t i = 0; i < milestones.size(); ++i) {
        CollectionProgressMeterItem &item = *meterItems[i];
        const BaseQuestModel &quest = *milestones[i].quest;
        const bool isLast = i + 1 == milestones.size();
        // Each sub-quest has its own amount, but its marker shows the running total: 5, 10 and 15
        // become 5, 15 and 30.
        soFar += milestones[i].pieces->Amount();
        previous = MeterPositionOf(i, soFar, total, previous);

        item.Show(!isLast);
        // Back to the template's place, because Offset adds to the position.
        item.GetTransform()->SetPosition(meterItem->GetTransform()->Position());
        item.Offset(previous);
        item.segmentPercent = previous;
        if (isLast)
            item.SetLastItem();
        // The checkmark depends on the rewards having been granted, not on the pieces alone.
        item.ShowGoal(soFar, quest.State() == QuestModelState::RewardsGranted);
        ShowRewardIcon(item, quest);
    }
    // Hides the template of the markers, which stays in the scene.
    meterItem->Host()->SetActive(false);
}

void CollectionProgressEventPopup::ShowRewardIcon(CollectionProgressMeterItem &item, const BaseQuestModel &quest) {
    const std::vector<RewardInfoData> rewards = quest.RewardInfo().Rewards();
    if (rewards.empty() && !forceGenericBoxAsRewardIcon)
        return item.HideIcon();
    // A single reward shows its own icon even if forceGenericBoxAsRewardIcon is set; several share
    // the box. The flag only matters when there are no rewards.
    const std::string key =
        rewards.size() == 1 ? rewards.front().Type() : std::string(Rewards::GENERIC_PRIZE_BOX_REWARD);
    const IRewardStrategy *strategy = FindRewardStrategy(key);
    if (!strategy)
        return item.HideIcon();
    item.LoadIcon(strategy->GetAsset(RewardAssetKeys::ICON));
}

float CollectionProgressEventPopup::GetProgressForUI(bool current) {
    float percent = 0;
    float before = 0;
    for (size_t i = 0; i < milestones.size(); ++i) {
        const BaseQuestModel &quest = *milestones[i].quest;
        const float value = current ? quest.Progress() : quest.LastProgress();
        const float here = meterItems[i]->segmentPercent;
        if (!IsAtLeast(value, 1)) {
            // Adds the part of the stretch from the last finished marker to this one. With markers
            // at 0.25, 0.5 and 0.75, two finished sub-quests and a third at 0.4 give 0.5 + 0.4 *
            // 0.25 = 0.6. Later sub-quests are ignored.
            percent += value * (here - before);
            break;
        }
        percent = before = here;
    }
    // Marks the sub-quests' progress as seen, so the old place on the bar can be asked for only
    // once.
    if (!current)
        for (const Milestone &milestone : milestones)
            milestone.quest->RefreshLastProgress();
    return percent;
}

// --- Filling the bar ---

void CollectionProgressEventPopup::OnShowComplete() {
    StartRoutine(RunMeterAnimations(false));
    SecondTicker::Follow({this, &CollectionProgressEventPopup::UpdateQuestTimer});
    EventPopup::OnShowComplete();
}

void CollectionProgressEventPopup::OnHideComplete() {
    // Must name the same object and method as the call in OnShowComplete to undo it.
    SecondTicker::Leave({this, &CollectionProgressEventPopup::UpdateQuestTimer});
    EventPopup::OnHideComplete();
}

Routine CollectionProgressEventPopup::RunMeterAnimations(bool debugAllowBackward) {
    const bool hasMoved =
        animateProgressTo > 0 && animateProgressTo - animateProgressFrom > tolerance && !milestones.empty();
    if (!debugAllowBackward && !hasMoved)
        co_return;
    size_t next = 0;
    // Skips the markers already passed, so that their effects don't play again.
    while (next < milestones.size() && meterItems[next]->segmentPercent <= animateProgressFrom)
        ++next;
    for (float progress = animateProgressFrom;;) {
        if (next < milestones.size() && IsAtLeast(progress, meterItems[next]->segmentPercent))
            meterItems[next++]->PlayFX();
        UpdateProgressBarAndPointer(progress);
        // The number grows in proportion to the way covered: for 14 pieces and a goal of 0.6, the
        // pointer shows 7 at 0.3, and exactly 14 at the end.
        const int32_t shown = animateProgressTo > 0
                                  ? Math::RoundToInt(progress * float(currentProgressAmount) / animateProgressTo)
                                  : currentProgressAmount;
        if (currentProgressAmount >= shown)
            pointer->SetAmount(float(shown));
        // Checked after drawing, so the goal itself is drawn, and a run without any distance still
        // updates the pointer once.
        if (IsAtLeast(progress, animateProgressTo))
            break;
        co_await WaitForSeconds(0.01f);
        progress = std::min(progress + 0.01f, animateProgressTo);
    }
}

// --- For testers ---

void CollectionProgressEventPopup::BindComponents() {
    EventPopup::BindComponents();
    CreateDebugControls();
}

int32_t CollectionProgressEventPopup::BoardStatistic() const {
    const auto &pieces = dynamic_cast<const IQuestForPieces &>(*questModel);
    const ServiceRef<User> user;
    const Stats *stats = user ? user->GetComponent<Stats>() : nullptr;
    if (!stats)
        return 0;
    // A kind or variant that the player has never collected counts as 0.
    const Dictionary kinds = DictionaryAt(stats->Board(), pieces.ObjectType());
    return Lenient<int32_t>(kinds, pieces.Variant()).value_or(0);
}

void CollectionProgressEventPopup::CreateDebugControls() {
    const ServiceRef<IDebugService> debug;
    if (!debug || !debug->Enabled() || !questModel || !debugPlusButtonTransform)
        return;
    const auto add = [this](int32_t step) {
        // Reads the statistic when the button is pressed, not when it is made. With 130 on the
        // board and a start amount of 116, plus one sets 15.
        return Action(this, [this, step] { DebugSetCollected(BoardStatistic() + step - debugQuestStartAmount); });
    };
    debug->CreateDebugButton(*debugPlusButtonTransform, add(1), "+");
    debug->CreateDebugButton(*debugMinusButtonTransform, add(-1), "-");
    const auto take = [this](const std::string &text) {
        // Text that isn't a number is ignored.
        if (const std::optional<int32_t> value = TryConvert<int32_t>(Value(text)))
            DebugSetCollected(*value);
    };
    debug->CreateDebugInputText(*debugTextBoxTransform, {this, take}, ToText(currentProgressAmount));
}

void CollectionProgressEventPopup::DebugSetCollected(int32_t value) {
    const auto &pieces = dynamic_cast<const IQuestForPieces &>(*questModel);
    const ServiceRef<User> user;
    if (!user || milestones.empty())
        return;
    questModel->RefreshLastProgress();
    // The next animation starts where the last one was heading.
    animateProgressFrom = animateProgressTo;
    const Dictionary board = user->GetComponent<Stats>()->Board();
    if (!DictionaryAt(board, pieces.ObjectType()))
        board[pieces.ObjectType()] = Dictionary();
    // Adds the pieces from before the quest again: setting 20 with a start amount of 116 stores
    // 136.
    board[pieces.ObjectType()].AsDictionary()[pieces.Variant()] = value + debugQuestStartAmount;
    user->ApplyChanges();

    animateProgressTo = GetProgressForUI(true);
    // If the tester lowers the number, the bar jumps to the lower place instead of running
    // backwards.
    animateProgressFrom = std::min(animateProgressFrom, animateProgressTo);
    TakeAmounts();
    // True makes the routine run even if the bar has no way to go, so the pointer shows the new
    // number.
    StartRoutine(RunMeterAnimations(true));
}

void CollectionProgressMeterItem::Describe(TypeDescription<CollectionProgressMeterItem> type) {
    using Self = CollectionProgressMeterItem;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::IconContainer, &Self::Icon, &Self::hashLine, &Self::Checkmark, &Self::particles, &Self::Amount,
                &Self::parentTransform, &Self::checkmarkAnimationComponent, &Self::iconAnimationComponent,
                &Self::soundDefinition, &Self::iconAndCheckmarkContainer, &Self::lastItemPosition>();
}
void CollectionProgressEventPopup::Describe(TypeDescription<CollectionProgressEventPopup> type) {
    using Self = CollectionProgressEventPopup;
    type.Base<EventPopup>()
        .Fields<&Self::timerText, &Self::meterItem, &Self::pointer, &Self::forceGenericBoxAsRewardIcon,
                &Self::debugPlusButtonTransform, &Self::debugMinusButtonTransform, &Self::debugTextBoxTransform,
                &Self::debunchingDistance>();
}
DESCRIBED_TYPE(CollectionProgressMeterItem, "Tarrowby.CollectionProgressMeterItem")

}
