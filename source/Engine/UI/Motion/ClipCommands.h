#pragma once

#include "Engine/UI/Binding/OneShotAction.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/EventList.h"

#include <map>

// Clips that play on command. A command is any asset; only its identity counts.
namespace Norvex::Commands {

class CommandExecutor : public Component {
public:
    void Execute(Object *command) { Execute(command, {}); }
    virtual void Execute(Object *command, Action onComplete) = 0;

    static void Describe(TypeDescription<CommandExecutor> type);
};

// Which clip each command plays, and how.
class ClipSet final : public DataAsset {
public:
    struct Member {
        Ref<Object> command;
        // Follows when the clip has ended.
        Ref<Object> nextCommand;
        Ref<AnimationClip> clip;
        // Other loops end with their round.
        bool solo = false;
        // Seconds in which it comes to its weight. With none, all other clips stop.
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
    // What designers wire to a command.
    struct State {
        Ref<Object> command;
        EventList onPlay;
        // Gets the normalised time, in every frame.
        EventList onUpdate;
        EventList onComplete;

        static void Describe(TypeDescription<State> type);
    };

    // The first set counts for good.
    void Initialize(ClipSet *newClipSet);
    void Initialize();

    using CommandExecutor::Execute;
    // Calls back when the last of the commands that follow has ended, and at once for one that it doesn't know.
    void Execute(Object *command, Action onComplete) override;
    // Loops end with their round, however long that takes; other clips play to their end anyway.
    void Stop(float stopInterval);
    // Ends everything now, without a word.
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
    // By default the one beside it.
    Ref<ClipPlayer> animation;
    std::vector<State> states;

    bool initialized = false;
    std::map<const Object *, Entry> stateMap;
    std::vector<Entry *> activeStates;
};

}
