#pragma once

#include "Engine/Services/FrameProxy.h"
#include "Hostside/Canvas/RectTransform.h"
#include "MatchGame/Presentation/Input/Gestures.h"
#include "MatchGame/Presentation/Levels/LevelController.h"

namespace Hostside {
class Button;
}

namespace Tarrowby {

// Plays sample levels with several boards, which the game itself doesn't have. Each level has a button that begins it.
class BoardsDemo final : public Norvex::FrameProxy {
public:
    MatchGame::LevelController *Level() const { return level.get(); }
    bool TakesMoves() const { return gesture && gesture->IsEnabled(); }

    static void Describe(TypeDescription<BoardsDemo> type);

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    struct Choice {
        Ref<Button> button;
        Ref<MatchGame::LevelDefinition> level;
        static void Describe(TypeDescription<Choice> type);
    };

    void Begin(const MatchGame::LevelDefinition &definition);
    void EnterBoard();
    void OnSwap(const MatchGame::DualVector2 &cells);
    void OnTurnShown();

    // The levels to choose from. The first one begins by itself.
    std::vector<Choice> choices;
    Ref<MatchGame::BoardSetView> boardSetPrototype;
    Ref<Norvex::ComponentSetBehavior> hud;
    Ref<RectTransform> portraitArea;
    Ref<RectTransform> landscapeArea;
    Ref<Camera> camera;
    // `won` or `lost` is shown when the level has ended.
    Ref<Transform> won;
    Ref<Transform> lost;

    std::shared_ptr<MatchGame::LevelController> level;
    // The index of the board that was entered last, so that no board is entered twice.
    int32_t enteredBoard = -1;
    std::unique_ptr<MatchGame::SwapBlocks> gesture;
};

}
