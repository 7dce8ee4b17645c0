/*
 * Adds a number field for one type of ball to a debug page. The running challenge is looked up at
 * each read and edit, so without one the field shows 0 and refuses changes.
 */
#include "Game/LiveEvents/Bingo/BingoChallengeQuestModels.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Sets how many balls of one type the player has, unless that would exceed the challenge's maximum for all types.
class SetBingoChallengeBalls final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        // Both closures copy the type, so they don't depend on this object.
        page.Number(
            ballsType,
            [type = ballsType] {
                const BingoChallengeQuestModel *bingo = FindRunning<BingoChallengeQuestModel>();
                return bingo ? bingo->GetBallsByType(type) : 0;
            },
            [type = ballsType](int32_t balls) { return SetBalls(type, balls); }, {.from = 0});
    }

    static void Describe(TypeDescription<SetBingoChallengeBalls> type) {
        type.Base<AbstractCanvasTool>().Fields<&SetBingoChallengeBalls::ballsType>();
    }

private:
    static bool SetBalls(std::string_view type, int32_t balls) {
        BingoChallengeQuestModel *bingo = FindRunning<BingoChallengeQuestModel>();
        if (!bingo || balls > bingo->BallsCap())
            return false;
        // Balls on the card use up the maximum too. With a maximum of 24, 5 on the card and 6
        // waiting, 2 of them of this type, the others are 9, so up to 15 are accepted.
        const int32_t others = bingo->BallsInventory() + bingo->BallsOnBoard() - bingo->GetBallsByType(type);
        if (balls > bingo->BallsCap() - others)
            return false;
        bingo->SetBallsByType(type, balls);
        return true;
    }

    std::string ballsType;
};
DESCRIBED_TYPE(SetBingoChallengeBalls, "Tarrowby.SetBingoChallengeBalls")

}
