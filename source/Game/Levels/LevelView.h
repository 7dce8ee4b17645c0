#pragma once

#include "Game/Levels/CameraToBoundsFitter.h"

#include "Engine/UI/Observer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace MatchGame {
class BlockGoalSet;
class BlockGoalViewSet;
class BoardController;
}

namespace Norvex {
class TweenedValueModel;
}

// What stands on the screen while a level is played.
namespace Tarrowby {

// Shows a number that changes, with a small pop.
class CounterLabel final : public Norvex::Observer {
public:
    static void Describe(TypeDescription<CounterLabel> type);

protected:
    void UpdateFromTarget(Norvex::Observable &observable) override;

private:
    Ref<Label> text;
    int32_t shown = -1;
};

// How a level has ended, and the button that goes on from there.
class LevelEndCard final : public Component {
public:
    struct Result {
        bool isWon = false;
        int32_t stars = 0;
        int32_t score = 0;
    };
    void Show(const Result &result, Action onClose);

    static void Describe(TypeDescription<LevelEndCard> type);

private:
    void Close();

    Ref<Transform> card;
    Ref<Label> title;
    Ref<Label> message;
    Ref<Label> caption;
    Ref<Button> button;
    std::vector<Ref<Image>> stars;
    Ref<Sprite> starOn;
    Action onClose;
};

// The board, the numbers around it and the camera.
class LevelView final : public Component {
public:
    void Show(MatchGame::BoardController &board, int32_t level, Norvex::TweenedValueModel &moves,
              Norvex::TweenedValueModel &score);
    LevelEndCard &EndCard() const { return *endCard; }

    static void Describe(TypeDescription<LevelView> type);

private:
    // Levels have one goal or more; the row has room for all.
    void CenterGoals(const MatchGame::BlockGoalSet *goalSet);

    Ref<Transform> boardParent;
    Ref<CameraToBoundsFitter> fitter;
    Ref<Label> levelNumber;
    Ref<CounterLabel> moves;
    Ref<CounterLabel> score;
    Ref<MatchGame::BlockGoalViewSet> goals;
    Ref<LevelEndCard> endCard;
};

}
