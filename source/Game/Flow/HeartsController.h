#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

namespace Tarrowby {

class Hearts;

class IHeartsController {
public:
    virtual ~IHeartsController() = default;
};

// A level takes a heart with its first move, and gives it back when it is won. The flow's parameter "Hearts" says how
// many the player can use.
class HeartsController final : public IHeartsController, public Target {
public:
    HeartsController();
    static void Describe(TypeDescription<HeartsController> type);

    // 1 while hearts are unlimited.
    int32_t HeartsBalance() const;

private:
    void Initialize();
    void Refresh();

    void OnLevelLoadComplete();
    bool OnMoveComplete(bool hasWon);
    void OnLevelLose();
    void OnLevelPreWin();
    void ConsumeHeart();
    void Disarm();

    Hearts *hearts = nullptr;
    bool canConsumeHeart = false;
    bool heartConsumed = false;
};

}
