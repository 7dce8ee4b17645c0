/*
 * Groups a popup's animating components by priority and plays the groups in turn as coroutines.
 * Play starts PlayGroups, which waits for one PlayGroup after another; each starts its components
 * together and counts down as they call back.
 */
#include "Game/EventKit/Pvp/PVPAnimationSequence.h"

#include "Game/EventKit/Utilities/WaitForContent.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

void PVPAnimationSequence::Play(const PVPComponentDriver &driver, Action onComplete) {
    sequence.Stop();
    std::map<int32_t, Group, std::greater<>> groups;
    for (Norvex::IBindableComponent *component : driver.Components())
        if (auto *part = dynamic_cast<IPVPAnimatingComponent *>(component))
            groups[part->animPriority()].emplace_back(part);
    sequence = PlayGroups(std::move(groups), std::move(onComplete));
    Norvex::Services::Async()->StartRoutine(sequence);
}

// Both parameters are held by value, because the coroutine goes on after Play has returned.
Routine PVPAnimationSequence::PlayGroups(std::map<int32_t, Group, std::greater<>> groups, Action onComplete) {
    for (const auto &[priority, group] : groups)
        co_await PlayGroup(group);
    onComplete();
}

Routine PVPAnimationSequence::PlayGroup(Group group) {
    // Shared, since a component may call back after this routine has ended.
    const auto running = std::make_shared<size_t>(group.size());
    const Action onAnimComplete = [running] { --*running; };
    for (const Ref<IPVPAnimatingComponent> &part : group)
        if (part)
            Norvex::Services::Async()->StartRoutine(part->ProcessAnimations(onAnimComplete));
    const Delegate<bool()> areOver = [running] { return *running == 0; };
    co_await WaitForContent(areOver, "a part of a competition's popup");
    // The wait can end without every callback, so a component must expect this call while its own
    // animation is still going.
    for (const Ref<IPVPAnimatingComponent> &part : group)
        if (part)
            part->AnimationsComplete();
}

}
