#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/EventList.h"

#include <map>

// Plays clips on command. Any asset can be a command; only its identity matters.
namespace Norvex::Commands {

class CommandExecutor : public Component {
public:
    void Execute(Object *command) { Execute(command, {}); }
    virtual void Execute(Object *command, Action onComplete) = 0;

    static void Describe(TypeDescription<CommandExecutor> type);
};

// The clip for each command, with its settings.
class ClipSet final : public DataAsset {
public:
    struct Member {
        Ref<Object> command;
        // Executed when the clip has ended; may be null.
        Ref<Object> nextCommand;
        Ref<AnimationClip> clip;
        // Whether other looping clips stop at the end of their round.
        bool solo = false;
        // The seconds in which the clip reaches its blend weight. If 0, all other clips stop.
        float transitionTime = 0;
        float blendWeight = 1;
        ClipBlend blendMode = ClipBlend::Blend;
        ClipWrap wrapMode = ClipWrap::Default;

        static void Describe(TypeDescription<Member> type);
    };

    std::vector<Member> members;

    static void Describe(TypeDescription<ClipSet> type);
};

class AnimationController final : public CommandExecutor {
public:
    // What designers want called when the clip of `command` starts, plays and ends.
    struct State {
        Ref<Object> command;
        EventList onPlay;
        // Called in every frame with the normalised time.
        EventList onUpdate;
        EventList onComplete;

        static void Describe(TypeDescription<State> type);
    };

    // Adds the clips of the clip set. Does nothing if the clips of a set were added before.
    void Initialize(ClipSet *newClipSet);
    void Initialize();

    using CommandExecutor::Execute;
    // Calls back when the clip, and those of all commands that follow it, have ended. For an unknown command, calls
    // back at once.
    void Execute(Object *command, Action onComplete) override;
    // Lets looping clips finish their current round, and other clips play to their end. The interval has no effect.
    void Stop(float stopInterval);
    // Stops everything at once, without calling back.
    void Reset();

    static void Describe(TypeDescription<AnimationController> type);

protected:
    void OnCreated() override { Initialize(); }

private:
    struct Entry {
        ClipSet::Member member;
        State wired;
        Ref<ClipState> clip;
        std::vector<Action> callbacks;
    };

    void OnLateUpdate() override;
    void Add(const ClipSet::Member &member);
    void Play(const Object *command, const std::vector<Action> &callbacks);
    void Finish(Entry &entry);
    static void Rewind(Entry &entry);

    Ref<ClipSet> clipSet;
    // By default the ClipPlayer on the same object.
    Ref<ClipPlayer> animation;
    std::vector<State> states;

    bool initialized = false;
    std::map<const Object *, Entry> stateMap;
    std::vector<Entry *> activeStates;
};

}
