#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Tutorials/TutorialDefinition.h"

#include <set>

namespace MatchGame {
class BlockModel;
class CreateBlock;
class MorphBlock;
class ResolveEnd;
}

namespace Norvex {
struct PopupDisplayedEvent;
struct ShowTutorialPopup;
}

// The four occasions on which the game looks for tutorials.
namespace Tarrowby {

// Runs tutorials before the first move of a level: the level's own, or else those of this placement. The game's flow
// waits for completedTrigger, and the board takes no input until a step turns it on.
class LevelTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;
    // False in the middle of a turn, and while the player aims a pet's power or it acts: no tutorial begins there, and
    // no boosters land on the board.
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

    // Whether a level has been loaded, but not yet checked for tutorials.
    bool firstRun = false;
    bool runningTutorials = false;
    // Whether the game's flow asked for tutorials while another placement's tutorial was running, and still waits for
    // an answer.
    bool isAnswerDue = false;
    Norvex::BusHandlers handlers;
};

// Runs tutorials when the map has come to rest. The game's flow waits for completedTrigger.
class MapTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;

    static void Describe(TypeDescription<MapTutorialPlacement> type);

private:
    void OnCheckMapTutorials();
    void OnTutorialFinished();

    std::string completedTrigger;
    Norvex::BusHandlers handlers;
};

// Runs tutorials when a popup begins to show whose class is in whiteList. A tutorial names the popup's class as its
// context.
class PopupTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;

    static void Describe(TypeDescription<PopupTutorialPlacement> type);

private:
    void OnPopupDisplayedEvent(Norvex::PopupDisplayedEvent &event);

    std::vector<const Type *> whiteList;
};

// Runs tutorials after a turn in which a block was created. The block's name is the context. If the level has had its
// share of speech bubbles, the block is left for a later level.
class SpawnBlockTutorialPlacement final : public Norvex::BaseTutorialPlacement {
public:
    void Register(Norvex::ITutorialManager &manager) override;

    static void Describe(TypeDescription<SpawnBlockTutorialPlacement> type);

private:
    void OnLoadLevelComplete();
    void OnUnloadLevelComplete() { enqueuedTutorials = 0; }
    void OnShowTutorialPopup(Norvex::ShowTutorialPopup &event);
    void OnCreateBlock(MatchGame::CreateBlock &command);
    void OnMorphBlock(MatchGame::MorphBlock &command);
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void Enqueue(const MatchGame::BlockModel &block);
    void ShowEnqueued();

    // The most speech bubbles in one level, including those of the other placements; 0 for no limit. A waiting tutorial
    // counts as one bubble.
    int32_t maxBubbles = 0;

    // The text keys of this level's bubbles, so that a step that runs again doesn't count twice.
    std::set<std::string> bubbles;
    int32_t enqueuedTutorials = 0;
};

}
