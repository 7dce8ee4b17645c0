#pragma once

#include "Engine/UI/Tutorials/TutorialDefinition.h"

namespace MatchGame {
class BlockModel;
class CreateBlock;
class MorphBlock;
class ResolveEnd;
}

namespace Norvex {
struct PopupDisplayedEvent;
}

// The four occasions on which the game looks for tutorials.
namespace Tarrowby {

// Before the first move of a level: the level's own tutorial, or else those of this placement. The game's flow waits
// for the trigger, and the board takes no input until a step turns it on.
class LevelTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;
    // None begins in the middle of a turn.
    bool ReadyForNextTutorial() const override;

    static void Describe(TypeDescription<LevelTutorialPlacement> type);

private:
    void OnLoadLevelComplete();
    void OnUnloadLevelComplete();
    void OnShowGameTutorials();
    void OnTutorialStarted();
    void OnTutorialFinished();
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void OnLevelEnd();
    bool StartTutorials();
    void TutorialsFinished();

    std::string completedTrigger;

    // No one has asked for tutorials in this level yet.
    bool firstRun = false;
    bool runningTutorials = false;
    // The flow has asked while a tutorial of another placement was running.
    bool isAnswerDue = false;
};

// When the map has come to rest. The game's flow waits for the trigger.
class MapTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;

    static void Describe(TypeDescription<MapTutorialPlacement> type);

private:
    void OnCheckMapTutorials();
    void OnTutorialFinished();

    std::string completedTrigger;
};

// When a popup of one of these classes begins to show. The class is the context.
class PopupTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;

    static void Describe(TypeDescription<PopupTutorialPlacement> type);

private:
    void OnPopupDisplayedEvent(Norvex::PopupDisplayedEvent &event);

    std::vector<std::string> whiteList;
};

// After a turn in which a block has come to be. The block's name is the context.
class SpawnBlockTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;

    static void Describe(TypeDescription<SpawnBlockTutorialPlacement> type);

private:
    void OnLoadLevelComplete();
    void OnUnloadLevelComplete() { enqueuedTutorials = false; }
    void OnCreateBlock(MatchGame::CreateBlock &command);
    void OnMorphBlock(MatchGame::MorphBlock &command);
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void Enqueue(const MatchGame::BlockModel &block);

    bool enqueuedTutorials = false;
};

}
