/*
 * Sends the items of a won level flying from the level's button to a badge on the map, then lets
 * the pass's badge fill its ring. TryPlay finds the active pass and its template component and
 * hands the component to TryPlayTween, which picks a visible target for one orientation and starts
 * PostLevelTweenCr. That routine launches the motion, waits until the motion's end event calls
 * OnArrived, gives the template instance back and then awaits the badge's own animation. The flag
 * hasArrived links the end event to the waiting routine.
 */
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/LiveEvents/IslandPass/BattlePassQuestBadge.h"
#include "Game/LiveEvents/IslandPass/IBattlePassPostLevelTween.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Layout/CameraReach.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Provides the template of the items that fly to the badge.
class BattlePassPostLevelTweenUIComponent final : public UITemplateComponent {
public:
    using UITemplateComponent::ShouldShow;
    // Needs the pass to want its progress animation, on top of the base class's conditions. A
    // model of another type gives false.
    bool ShouldShow(IEventModel &model) const override {
        const auto *pass = dynamic_cast<const BattlePassMainQuestModel *>(&model);
        return UITemplateComponent::ShouldShow(model) && pass && pass->ShowShowProgressAnimation();
    }

    static void Describe(TypeDescription<BattlePassPostLevelTweenUIComponent> type) {
        type.Base<UITemplateComponent>();
    }
};
DESCRIBED_TYPE(BattlePassPostLevelTweenUIComponent, "Tarrowby.BattlePassPostLevelTweenUIComponent")

// A component of a level's button. Lets the items of a win fly to the pass's badge, which then counts them.
class BattlePassPostLevelTween final : public Component, public IBattlePassPostLevelTween {
    using UIComponent = BattlePassPostLevelTweenUIComponent;

public:
    bool TryPlay(Transform &start, Routine &portrait, Routine &landscape) override;

    // Launch wires OnArrived by this name, so the string here and the one there must stay the
    // same.
    static void Describe(TypeDescription<BattlePassPostLevelTween> type) {
        type.Method<&BattlePassPostLevelTween::OnArrived>("OnArrived");
    }

private:
    bool TryPlayTween(Transform &start, const UIComponentRegistry &registry, ScreenOrientation orientation,
                      UIComponent &component, Routine &routine);
    Routine PostLevelTweenCr(Ref<UIComponent> component, Ref<MotionController> motion, Ref<Transform> start,
                             Ref<Transform> destination, Ref<BattlePassQuestBadge> badge);
    void Launch(MotionController &motion, const Transform &start, Transform &destination);
    void OnArrived() { hasArrived = true; }

    bool hasArrived = false;
};
DESCRIBED_TYPE(BattlePassPostLevelTween, "Tarrowby.BattlePassPostLevelTween")

// Lets the won items fly to the pass's badge. Starts only one of the two routines, since both layouts share one badge
// on the map.
bool BattlePassPostLevelTween::TryPlay(Transform &start, Routine &portrait, Routine &landscape) {
    const ServiceRef<IUserInterfaceService> screens;
    const ServiceRef<IQuestModelManager> quests;
    auto *pass = quests ? quests->GetFirstActiveQuest<BattlePassMainQuestModel>() : nullptr;
    auto *component = pass ? pass->GetComponent<UIComponent>() : nullptr;
    if (!screens || !component || !component->ShouldShow(static_cast<IComponentHolder &>(*pass)))
        return false;
    const UIComponentRegistry &registry = screens->ComponentRegistry();
    // Landscape is tried only if portrait failed. The routine that isn't started is left as the
    // caller passed it.
    return TryPlayTween(start, registry, ScreenOrientation::Portrait, *component, portrait) ||
           TryPlayTween(start, registry, ScreenOrientation::LandscapeLeft, *component, landscape);
}

bool BattlePassPostLevelTween::TryPlayTween(Transform &start, const UIComponentRegistry &registry,
                                            ScreenOrientation orientation, UIComponent &component, Routine &routine) {
    const auto isSeen = [](const Component *badge) { return badge && badge->IsActiveAndEnabled(); };
    auto *const badge = registry.Get<BattlePassQuestBadge>(orientation, UIComponentRegistryKey::BattlePassBadge);
    const Component *target = badge;
    // Falls back on the welcome screen's badge if the pass's own is missing or hidden. The pointer
    // badge keeps its value, so a hidden badge is still handed to the routine.
    if (!isSeen(target))
        target = registry.Get(orientation, UIComponentRegistryKey::WelcomeScreenBadge);
    if (!isSeen(target))
        return false;
    Transform *destination = target->GetTransform();
    auto *motion = component.GetComponentFromTemplateInstance<MotionController>(destination);
    if (!motion)
        return false;
    routine = StartRoutine(PostLevelTweenCr(&component, motion, &start, destination, badge));
    return true;
}

void BattlePassPostLevelTween::Launch(MotionController &motion, const Transform &start, Transform &destination) {
    MotionGroup &group = motion.motionGroups.at(0);
    group.tweenEvents.tweenEndEvent.assign({WiredCall(this, "OnArrived")});
    group.groupTargets.at(0)->SetPosition(PlaceOnCanvasOf(motion, start.Position()));
    group.groupDestination = &destination;
    MotionController::UpdateTargets(group);
    MotionController::UpdateDestination(group);
    motion.TweenAllMotionGroups(*this);
}

Routine BattlePassPostLevelTween::PostLevelTweenCr(Ref<UIComponent> component, Ref<MotionController> motion,
                                                   Ref<Transform> start, Ref<Transform> destination,
                                                   Ref<BattlePassQuestBadge> badge) {
    // Cleared before the launch: a second flight from the same component would otherwise see the
    // last arrival and not wait.
    hasArrived = false;
    bool hasLaunched = false;
    try {
        // Throws std::out_of_range if the template has no motion group or no target. The wait is
        // then skipped, but the instance is still released below.
        Launch(*motion, *start, *destination);
        hasLaunched = true;
    } catch (const std::exception &) {
        CaughtExceptionLogger::Error<BattlePassPostLevelTween>();
    }
    // Also ends if the motion is destroyed or disabled, since its end event may then never come.
    while (hasLaunched && !hasArrived && motion && motion->IsActiveAndEnabled())
        co_await NextFrame();
    if (component && motion)
        component->ReleaseInstance(motion->Host());
    // Comes last, so that the ring starts to fill once the flight is over, and is left out if the
    // items never took off.
    if (hasLaunched && badge)
        co_await badge->AnimateProgressBar();
}

}
