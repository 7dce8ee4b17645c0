/*
 * Plays the clip that belongs to a command and calls back when it has ended. Initialize must have
 * filled stateMap from the clip set first, or commands find no entry and their callbacks run at
 * once. Play puts an entry on activeStates, and OnLateUpdate watches that list, takes off entries
 * whose clips have ended and passes them to Finish, which may start a following command.
 */
#include "Engine/UI/Motion/ClipCommands.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"

namespace Norvex::Commands {

void AnimationController::Initialize(ClipSet *newClipSet) {
    clipSet = newClipSet;
    Initialize();
}

void AnimationController::Initialize() {
    // The clip set is tested first, so a call without one leaves `initialized` false and a later
    // call can still do the work.
    if (!clipSet || std::exchange(initialized, true))
        return;
    if (!animation)
        animation = GetOrAddComponent<ClipPlayer>();
    for (const ClipSet::Member &member : clipSet->members)
        Add(member);
}

void AnimationController::Add(const ClipSet::Member &member) {
    // Commands are the keys of stateMap, so the first member with a command keeps it. A rejected
    // member is skipped and the others are still added.
    if (!member.command || !member.clip || stateMap.contains(member.command.Get()))
        return Console::ContentError(clipSet->Name() + ": each member needs a clip and a command of its own");
    ClipState *clip = animation->State(member.clip->Name());
    if (!clip)
        clip = animation->AddClip(member.clip.Get());
    clip->SetWeight(member.blendWeight);
    clip->SetBlend(member.blendMode);
    clip->SetWrap(member.wrapMode);
    // Events are wired per command in `states`. A command without any there gets an empty State.
    const auto wired = std::ranges::find(states, member.command, &State::command);
    stateMap[member.command.Get()] = {member, wired == states.end() ? State() : *wired, clip, {}};
}

static void CallInOrder(const std::vector<Action> &callbacks) {
    for (const Action &callback : callbacks)
        callback();
}

void AnimationController::Execute(Object *command, Action onComplete) {
    // An empty action is left out, since CallInOrder calls each callback without testing it.
    Play(command, onComplete ? std::vector<Action>{std::move(onComplete)} : std::vector<Action>());
}

void AnimationController::Play(const Object *command, const std::vector<Action> &callbacks) {
    const auto found = stateMap.find(command);
    if (found == stateMap.end())
        return CallInOrder(callbacks);
    Entry &entry = found->second;
    const ClipSet::Member &member = entry.member;
    // Comes before this entry joins the list, so a newly started clip is not stopped by its own
    // command.
    if (member.solo)
        Stop(member.transitionTime);
    if (std::ranges::find(activeStates, &entry) == activeStates.end())
        activeStates.push_back(&entry);
    // Repeating a command while its clip runs does not restart the clip. The new callbacks join
    // the earlier ones, and all run when it ends.
    entry.callbacks.insert(entry.callbacks.end(), callbacks.begin(), callbacks.end());
    if (!entry.clip->IsEnabled() && member.transitionTime > 0)
        animation->Blend(entry.clip->Name(), member.blendWeight, member.transitionTime);
    else if (!entry.clip->IsEnabled())
        animation->Play(entry.clip->Name());
    entry.wired.onPlay.Invoke();
}

// Lets clips run out instead of cutting them off. Entries stay on activeStates, so OnLateUpdate
// still finishes them and their callbacks run. A looping clip at 2.3 is set to 0.3 and plays the
// remaining 0.7 of its round.
void AnimationController::Stop(float) {
    for (const Entry *entry : activeStates) {
        ClipState &clip = *entry->clip;
        if (!clip.IsEnabled() || clip.Wrap() == ClipWrap::Default || clip.Wrap() == ClipWrap::Once)
            continue;
        // A looping clip plays its current round to the end. The earlier rounds are taken off its time, since without
        // looping it ends at 1.
        if (AnimationClip::Loops(clip.Wrap()))
            clip.SetNormalizedTime(Math::Repeat(clip.NormalizedTime(), 1));
        clip.SetWrap(ClipWrap::Once);
    }
}

void AnimationController::OnLateUpdate() {
    // Goes through a copy, because callbacks may start or reset clips and so change activeStates.
    for (Entry *entry : std::vector(activeStates)) {
        entry->wired.onUpdate.Invoke(entry->clip->NormalizedTime());
        // Finishes a clip that has ended, unless a callback has called Reset, which takes it off the list.
        if (!entry->clip->IsEnabled() && std::erase(activeStates, entry) > 0)
            Finish(*entry);
    }
}

void AnimationController::Finish(Entry &entry) {
    // Copied before Rewind clears them. A callback may also play this same command again and add
    // to the entry's list.
    const std::vector<Action> callbacks = entry.callbacks;
    Rewind(entry);
    // The callbacks move on to the next command: if A leads to B, they run after B has ended. A's
    // own onComplete event is not raised in that case.
    if (entry.member.nextCommand)
        return Play(entry.member.nextCommand.Get(), callbacks);
    CallInOrder(callbacks);
    entry.wired.onComplete.Invoke();
}

void AnimationController::Rewind(Entry &entry) {
    entry.callbacks.clear();
    entry.clip->SetNormalizedTime(0);
    // Stop may have set the wrap mode to Once, so the member's mode is restored for the next play.
    entry.clip->SetWrap(entry.member.wrapMode);
}

// Unlike Stop, this drops the waiting callbacks without calling them.
void AnimationController::Reset() {
    if (animation)
        animation->Stop();
    for (Entry *entry : std::exchange(activeStates, {}))
        Rewind(*entry);
}

void CommandExecutor::Describe(TypeDescription<CommandExecutor> type) {
    // The cast picks the overload of Execute that takes just the command.
    type.Base<Component>().Method<static_cast<void (CommandExecutor::*)(Object *)>(&CommandExecutor::Execute)>(
        "Execute");
}
void ClipSet::Member::Describe(TypeDescription<Member> type) {
    type.Fields<&Member::command, &Member::nextCommand, &Member::clip, &Member::solo, &Member::transitionTime,
                &Member::blendWeight, &Member::blendMode, &Member::wrapMode>();
}
void ClipSet::Describe(TypeDescription<ClipSet> type) { type.Base<DataAsset>().Fields<&ClipSet::members>(); }
void AnimationController::State::Describe(TypeDescription<State> type) {
    type.Fields<&State::command, &State::onPlay, &State::onUpdate, &State::onComplete>();
}
void AnimationController::Describe(TypeDescription<AnimationController> type) {
    type.Base<CommandExecutor>()
        .Fields<&AnimationController::clipSet, &AnimationController::animation, &AnimationController::states>()
        .Methods<&AnimationController::Stop, &AnimationController::Reset>();
}

DESCRIBED_TYPE(ClipSet, "Norvex.Commands.ClipSet")
DESCRIBED_TYPE(AnimationController, "Norvex.Commands.AnimationController")

}
