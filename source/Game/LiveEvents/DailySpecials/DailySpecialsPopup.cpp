/*
 * Shows the daily tasks in an event popup, where each task is a node with three views: locked, in
 * progress and complete. A node finds its sub-quest by id in the popup's main quest, picks a view
 * by the quest's state and activates it; the view then takes the model from the node and fills in
 * its texts, badge and reward. So the node's model must be set before a view is activated. Once
 * the popup is fully shown, the nodes animate their views. Debug controls can change the
 * statistics that the tasks count.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialsPopup.h"

#include "Game/Debug/IDebugService.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsManager.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_EVENT_POPUP(DailySpecialsPopupConfig)

// --- The popup ---

void DailySpecialsPopup::OnCreated() {
    AutoRotatingPopup::OnCreated();
    // The list is built once, so nodes added later wouldn't be animated.
    for (DailySpecialsQuestNode *const node : GetComponentsInChildren<DailySpecialsQuestNode>(true))
        dsQuestNodes.emplace_back(node);
}
bool DailySpecialsPopup::Setup() {
    if (!AutoRotatingPopup::Setup())
        return false;
    // The label is optional. Its text depends on whether a level is being played at the time of
    // setup.
    if (playText)
        playText->SetText(Services::Translation()->Translate(LevelStateManager::IsInLevel() ? "continue" : "play"));
    return true;
}
void DailySpecialsPopup::OnShowComplete() {
    AutoRotatingPopup::OnShowComplete();
    // The bars wait until the popup is fully shown, so their movement can be seen. Nodes that are
    // inactive or have no view return at once.
    for (const Ref<DailySpecialsQuestNode> &node : dsQuestNodes)
        node->Animate();
    if (rulesCooldown && rulesCooldown->IsValid())
        rulesCooldown->Reset();
}
void DailySpecialsPopup::Describe(TypeDescription<DailySpecialsPopup> type) {
    type.Base<BaseAutoRotatingEventPopup<DailySpecialsPopupConfig>>()
        .Fields<&DailySpecialsPopup::playText, &DailySpecialsPopup::rulesCooldown>();
}
DESCRIBED_TYPE(DailySpecialsPopup, "Tarrowby.DailySpecialsPopup")

// --- A task ---

void DailySpecialsQuestNode::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Starts with all three views hidden, whatever their saved state, until a bind chooses one.
    Unbind();
}

// Accepts only ids that the main quest lists and that belong to a daily sub-quest. Without a main
// quest the list is empty, and this throws just as for an unknown id. It never returns null, so
// callers use the result unchecked.
DailySpecialsSubQuestModel *DailySpecialsQuestNode::GetSubQuestModel() const {
    const ServiceRef<IQuestModelManager> quests;
    for (const std::string &id : mainQuestModel ? mainQuestModel->SubQuestIds() : std::vector<std::string>())
        if (id == subQuestId)
            if (auto *const task = dynamic_cast<DailySpecialsSubQuestModel *>(quests->GetById(id)))
                return task;
    throw InvalidOperationError("DailySpecialsSubQuestModel of type not found!");
}

void DailySpecialsQuestNode::Bind() {
    if (!IsActiveAndEnabled())
        return;
    const auto *const popup = GetComponentInParent<DailySpecialsPopup>(true);
    // Must be set before UpdateNodeState, which searches this quest for the node's id.
    mainQuestModel = popup ? popup->QuestModel() : nullptr;
    UpdateNodeState();
}
void DailySpecialsQuestNode::Unbind() {
    // Resets every view and not just activeNode, because Animate may have moved activeNode on to
    // the complete view while the running one is still active.
    for (BaseUIDailySpecialsQuest *const view :
         std::initializer_list<BaseUIDailySpecialsQuest *>{locked.Get(), inProgress.Get(), complete.Get()})
        view->Reset();
    activeNode = nullptr;
}

void DailySpecialsQuestNode::Show(BaseUIDailySpecialsQuest &view) {
    view.Activate();
    activeNode = &view;
}

void DailySpecialsQuestNode::UpdateNodeState() {
    Unbind();
    questModel = GetSubQuestModel();
    if (questModel->PreviouslyCompleted()) {
        // Prepares the view of the finished task, which takes over when the bar is full.
        complete->Activate();
        // Only hides the view and drops its model; the texts that Activate filled in stay on the
        // labels.
        complete->Reset();
        return Show(*inProgress);
    }
    switch (questModel->State()) {
    case QuestModelState::InProgress:
    // A completed task whose rewards haven't been granted yet still shows its bar.
    case QuestModelState::Completed:
        return Show(*inProgress);
    case QuestModelState::RewardsGranted:
        return Show(*complete);
    default:
        return Show(*locked);
    }
}

void DailySpecialsQuestNode::Animate() {
    if (!IsActiveAndEnabled() || !activeNode)
        return;
    // Read before the view animates, because the animation can end by refreshing the model's last
    // progress, on which this answer may depend.
    const bool isNew = questModel && questModel->PreviouslyCompleted();
    activeNode->Animate();
    if (isNew)
        activeNode = complete.Get();
}

// --- Common to all views ---

RewardInfoData BaseUIDailySpecialsQuest::Reward() const {
    // Without a model or a drawn reward, the result is a default-constructed reward. The running
    // view therefore checks for an empty type before it looks for an icon.
    RewardInfoData reward;
    if (const Dictionary drawn = questModel ? questModel->Reward() : nullptr)
        reward.FromObject(drawn);
    return reward;
}

void BaseUIDailySpecialsQuest::Activate() {
    Host()->SetActive(true);
    // Has to come before PopulateData, whose steps all work on this model.
    questModel = GetComponentInParent<DailySpecialsQuestNode>(true)->QuestModel();
    PopulateData();
}
void BaseUIDailySpecialsQuest::Reset() {
    Host()->SetActive(false);
    // The null also tells late callbacks that the view is no longer in use: a badge that arrives
    // afterwards is dropped, and CompleteAnimation returns early.
    questModel = nullptr;
}

void BaseUIDailySpecialsQuest::PopulateData() {
    const ServiceRef<IDailySpecialsManager> manager;
    // Stays null if the service, the model or a matching kind is missing. The shared steps for
    // badge, title and description then leave the view as it is.
    definition = manager && questModel
                     ? dynamic_cast<BaseDailySpecialsDefinition *>(manager->GetDefinition(questModel->Type()))
                     : nullptr;
    PopulateBadge();
    PopulateTitle();
    PopulateDescription();
    PopulateRewards();
}
void BaseUIDailySpecialsQuest::LoadBadge(Image *badge) {
    if (!definition)
        return;
    // A fixed sprite takes precedence; only without one does the definition choose a badge from
    // the task's data.
    if (!definition->BadgeSprite().IsEmpty())
        return badgeSprite.Load(badge, definition->BadgeSprite());
    // The sprite may arrive after the view has moved on to another task, so it is used only if the
    // image still exists and the model is the one it was requested for.
    const auto show = [this, badge = Ref<Image>(badge), shown = questModel](Hostside::Sprite *sprite) {
        if (badge && sprite && shown == questModel)
            badge->SetSprite(sprite);
    };
    definition->LoadBadge({this, show}, questModel->Data());
}
void BaseUIDailySpecialsQuest::PopulateTitle() {
    if (definition)
        title->SetText(definition->GetTitle(questModel->TargetValue()));
}
void BaseUIDailySpecialsQuest::PopulateDescription() {
    if (!definition)
        return;
    // The variant lets a description name what was drawn, such as the colour "red" for
    // "RedVariant".
    description->SetText(definition->GetDescription(questModel->TargetValue(), ValueAt(questModel->Data(), "variant")));
}

// --- A locked task ---

void DailySpecialsQuestLocked::PopulateTitle() {
    // This text and the description below are fixed, so they appear even if no definition is
    // found.
    title->SetText(Services::Translation()->Translate("daily_quests_locked_title"));
}
void DailySpecialsQuestLocked::PopulateDescription() {
    description->SetText(Services::Translation()->Translate("daily_quests_locked_description"));
}

// --- A running task ---

void DailySpecialsQuestInProgress::Activate() {
    parentNode = GetComponentInParent<DailySpecialsQuestNode>(true);
    // The clip player sits on the node, the common parent of the views, and not on this view.
    animationComponent = parentNode->GetComponent<ClipPlayer>();
    BaseUIDailySpecialsQuest::Activate();
    // Comes last, because the text box starts with DebugValue, which reads the model that the base
    // call has set.
    CreateDebugControls();
}
void DailySpecialsQuestInProgress::Reset() {
    // The routine reads questModel in each frame without a null check, so it must stop before the
    // base call clears the model.
    animation.Stop();
    BaseUIDailySpecialsQuest::Reset();
}

void DailySpecialsQuestInProgress::PopulateBadge() {
    LoadBadge(badge.Get());
    // The bar starts at the last progress while the percentage already shows the current one.
    // Animate later closes the gap.
    fill->SetFillAmount(questModel->LastProgress());
    percent->SetText(Format("{0}%", DataExtension::ToPercent(questModel->Progress())));
}

void DailySpecialsQuestInProgress::PopulateRewards() {
    // The label and the item are created once and reused, since a view can be activated many
    // times; otherwise each activation would add another pair to the container.
    if (!rewardLabel)
        rewardLabel = Instantiate(prizeLabel, rewardsContainer.Get());
    rewardLabel->SetText(Services::Translation()->Translate("daily_quest_prize"));
    if (!rewardItem)
        rewardItem = Instantiate(prizeItem.Get(), rewardsContainer.Get());
    // Switched on explicitly, so it doesn't matter whether the templates are active.
    for (SceneObject *const made : {rewardLabel->Host(), rewardItem.Get()})
        made->SetActive(true);
    const RewardInfoData reward = Reward();
    rewardItem->GetComponentInChildren<Label>(true)->SetText(Format("x{0}", reward.Amount()));
    // The icon is left alone if the type is empty or has no strategy, but the amount is shown
    // anyway.
    if (IRewardStrategy *const strategy = reward.Type().empty() ? nullptr : FindRewardStrategy(reward.Type()))
        rewardIcon.Load(rewardItem->GetComponentInChildren<Image>(true),
                        strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON));
}

void DailySpecialsQuestInProgress::Animate() {
    // The routine's handle is kept so that Reset can stop it. A view that isn't active in the
    // hierarchy skips the filling and takes its final state at the end of the frame.
    if (Host()->IsActiveInHierarchy())
        animation = StartRoutine(AnimateProgress());
    else
        Services::Async()->AtEndOfFrame({this, &DailySpecialsQuestInProgress::CompleteAnimation});
}

// Filling the bar takes a second.
Routine DailySpecialsQuestInProgress::AnimateProgress() {
    // The distance is fixed at the start, which keeps the speed constant: from 0.2 to 0.8 it is
    // 0.6, so a frame of 0.1 seconds adds 0.06 and ten such frames fill the bar. If the bar is
    // already at or above the progress, the loop is skipped.
    const float delta = questModel->Progress() - fill->FillAmount();
    co_await WaitForEndOfFrame();
    while (fill->FillAmount() < questModel->Progress()) {
        fill->SetFillAmount(fill->FillAmount() + delta * FrameTime::Delta());
        co_await WaitForEndOfFrame();
    }
    CompleteAnimation();
    co_await NextFrame();
}

void DailySpecialsQuestInProgress::CompleteAnimation() {
    // The end-of-frame callback can run after Reset has dropped the model.
    if (!questModel)
        return;
    // Corrects the overshoot of the last step, and sets the bar in one go when the filling was
    // skipped.
    fill->SetFillAmount(questModel->Progress());
    if (!questModel->PreviouslyCompleted())
        return;
    if (animationComponent)
        animationComponent->Play();
    // Reached only for a newly finished task, with or without a clip player. In other cases the
    // last progress isn't refreshed here.
    questModel->RefreshLastProgress();
}

// --- For testers ---

void DailySpecialsQuestInProgress::CreateDebugControls() {
    const ServiceRef<IDebugService> debug;
    // The exchange is evaluated last, so the flag is set only when the controls are really about
    // to be created. Later activations find it true and don't add a second set.
    if (!debug || !debug->Enabled() || !debugPlusButtonTransform || std::exchange(hasDebugControls, true))
        return;
    debug->CreateDebugButton(*debugPlusButtonTransform, {this, [this] { SetDebugValue(DebugValue() + 1); }}, "+");
    debug->CreateDebugButton(*debugMinusButtonTransform, {this, [this] { SetDebugValue(DebugValue() - 1); }}, "-");
    const auto typed = [this](const std::string &text) {
        // Text that can't be converted is ignored, and the statistic stays as it was.
        if (const auto value = TryConvert<int32_t>(Value(text)))
            SetDebugValue(*value);
    };
    debug->CreateDebugInputText(*debugTextBoxTransform, {this, typed}, ToText(DebugValue()));
    debug->CreateDebugButton(*debugRegenButtonTransform, {this, &DailySpecialsQuestInProgress::Regenerate},
                             "Regenerate");
}

namespace {

// The statistic that a task counts, and the key of its value at the task's start.
struct CountedStatistic {
    std::string_view startKey;
    // With these defaults a group that StatisticOf doesn't handle, such as craftRecipe, reads as 0
    // and ignores writes.
    std::function<int32_t()> read = [] { return 0; };
    std::function<void(int32_t)> write = [](int32_t) {};
};

CountedStatistic StatisticOf(const DailySpecialsSubQuestModel &task) {
    // The accessors below hold this raw pointer. DebugValue and SetDebugValue ask for a new
    // CountedStatistic on each call, so it isn't kept for long.
    Stats *const stats = ServiceRef<User>()->GetComponent<Stats>();
    const std::string group = task.Group();
    // Without a variant the count lies directly on the board under its kind, as for "Combos". With
    // one it lies a level deeper: first "Block", then "RedVariant".
    const auto onBoard = [stats](std::string_view startKey, const std::string &kind, const std::string &variant) {
        const auto holder = [stats, kind, variant] {
            const Dictionary board = stats->Board();
            return variant.empty() ? board : Lenient<Dictionary>(board, kind).value_or(Dictionary());
        };
        const std::string key = variant.empty() ? kind : variant;
        return CountedStatistic{startKey, [=] { return Lenient<int32_t>(holder(), key).value_or(0); },
                                [=](int32_t value) { holder().Set(key, value); }};
    };
    // Both level groups read the same counter of beaten levels and share one start key.
    if (group == NameOf(DailySpecialsGroup::beatLevels) || group == NameOf(DailySpecialsGroup::reachLevel))
        return {"startLevel", [stats] { return stats->BeatenLevels(); },
                [stats](int32_t value) { stats->SetBeatenLevels(value); }};
    if (group == NameOf(DailySpecialsGroup::collectStars))
        return {"startStars", [stats] { return stats->Stars(); }, [stats](int32_t value) { stats->SetStars(value); }};
    if (group == NameOf(DailySpecialsGroup::collectCombos))
        return onBoard("startCollectCombos", "Combos", "");
    if (group == NameOf(DailySpecialsGroup::collectBlocks))
        return onBoard("startCollectBlocks", Lenient<std::string>(task.Data(), "objectType").value_or(""),
                       Lenient<std::string>(task.Data(), "variant").value_or(""));
    return {};
}

}

int32_t DailySpecialsQuestInProgress::DebugValue() const {
    // The statistic isn't set back for a task, so the task's own count is the difference from its
    // start: a start of 40 and a statistic of 47 give 7.
    const CountedStatistic counted = StatisticOf(*questModel);
    return counted.read() - questModel->GetVarsData<int32_t>(counted.startKey, 0);
}
void DailySpecialsQuestInProgress::SetDebugValue(int32_t value) {
    const CountedStatistic counted = StatisticOf(*questModel);
    // The reverse of DebugValue: with a start of 40, a value of 9 writes 49. This changes the
    // player's own statistic, so whatever else reads it is affected too.
    counted.write(questModel->GetVarsData<int32_t>(counted.startKey, 0) + value);
    PopulateBadge();
}
void DailySpecialsQuestInProgress::Regenerate() {
    // Calls Generate without refreshing the definitions, so the draw uses the goals of their last
    // refresh.
    if (auto *const manager = dynamic_cast<DailySpecialsManager *>(ServiceRef<IDailySpecialsManager>().Get()))
        manager->Generate(questModel->Id());
    // Fills the view from the new task. The call after it then works with the new task's group and
    // start value.
    Activate();
    SetDebugValue(0);
    // Makes the present number of stars the start, so that the task's count is 0.
    if (questModel->Group() == NameOf(DailySpecialsGroup::collectStars))
        questModel->SetVarsData("startStars", ServiceRef<User>()->GetComponent<Stats>()->Stars());
}

// --- A complete task ---

void DailySpecialsQuestComplete::Activate() {
    BaseUIDailySpecialsQuest::Activate();
    const ServiceRef<IRewardFlowManager> rewards;
    // The button appears only while the reward manager holds rewards for this quest. Without the
    // manager the text is shown. The base call must come first, as it sets questModel.
    ShowClaimButton(rewards && rewards->HasRewards({questModel.Get()}));
}
// Listed among the methods in Describe. It only swaps the button for the text and grants nothing
// itself.
void DailySpecialsQuestComplete::OnClaimButtonClicked() { ShowClaimButton(false); }
// Shows either the button, or the text that the task is done.
void DailySpecialsQuestComplete::ShowClaimButton(bool isShown) {
    claimButton->Host()->SetActive(isShown);
    rewardsContainer->Host()->SetActive(!isShown);
}
void DailySpecialsQuestComplete::PopulateRewards() {
    // In this view the container holds the text that the task is done instead of a reward, so
    // ShowClaimButton can switch it as a whole.
    rewardsContainer->GetComponentInChildren<Label>(true)->SetText(
        Services::Translation()->Translate("multiple_events_completed"));
}

// --- Descriptions ---

void DailySpecialsQuestNode::Describe(TypeDescription<DailySpecialsQuestNode> type) {
    using Self = DailySpecialsQuestNode;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::locked, &Self::inProgress, &Self::complete, &Self::subQuestId>();
}
void BaseUIDailySpecialsQuest::Describe(TypeDescription<BaseUIDailySpecialsQuest> type) {
    using Self = BaseUIDailySpecialsQuest;
    type.Base<CoreBehaviour>().Fields<&Self::title, &Self::description, &Self::rewardsContainer>();
}
void DailySpecialsQuestLocked::Describe(TypeDescription<DailySpecialsQuestLocked> type) {
    type.Base<BaseUIDailySpecialsQuest>();
}
void DailySpecialsQuestInProgress::Describe(TypeDescription<DailySpecialsQuestInProgress> type) {
    using Self = DailySpecialsQuestInProgress;
    // Only the configured references are listed. Objects made at run time, such as rewardItem, and
    // flags such as hasDebugControls are left out.
    type.Base<BaseUIDailySpecialsQuest>()
        .Fields<&Self::badge, &Self::fill, &Self::percent, &Self::prizeLabel, &Self::prizeItem,
                &Self::debugPlusButtonTransform, &Self::debugMinusButtonTransform, &Self::debugTextBoxTransform,
                &Self::debugRegenButtonTransform>();
}
void DailySpecialsQuestComplete::Describe(TypeDescription<DailySpecialsQuestComplete> type) {
    using Self = DailySpecialsQuestComplete;
    type.Base<BaseUIDailySpecialsQuest>()
        .Fields<&Self::badge, &Self::claimButton>()
        .Methods<&Self::OnClaimButtonClicked>();
}
DESCRIBED_TYPE(DailySpecialsQuestNode, "Tarrowby.DailySpecialsQuestNode")
DESCRIBED_TYPE(BaseUIDailySpecialsQuest, "Tarrowby.BaseUIDailySpecialsQuest")
DESCRIBED_TYPE(DailySpecialsQuestLocked, "Tarrowby.DailySpecialsQuestLocked")
DESCRIBED_TYPE(DailySpecialsQuestInProgress, "Tarrowby.DailySpecialsQuestInProgress")
DESCRIBED_TYPE(DailySpecialsQuestComplete, "Tarrowby.DailySpecialsQuestComplete")

}
