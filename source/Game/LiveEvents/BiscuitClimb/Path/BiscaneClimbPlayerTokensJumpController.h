#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbBounce.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbCrumble.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensBuilder.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbTweens.h"

namespace Tarrowby {

// What an opening of the path shows: how things stand, the player's fall, or his climb.
enum class BiscaneClimbVisualState : int32_t { Inspect, Failure, Success };

// Puts everybody on the path, and plays what has happened since the player saw it last: he jumps or falls, those who
// dropped out where he stood fall after him, their stone breaks, and the others jump on.
class BiscaneClimbPlayerTokensJumpController final : public Component {
public:
    // The stones are the children of the path. With the player's wins as they were shown last, and as they are now.
    void Initialize(IBiscaneClimbSubQuestModel &subQuest, const Transform &parentPath,
                    BiscaneClimbVisualState visualState, int32_t lastProgressInt, int32_t currentProgressInt);
    // Calls back while the last ones are still in the air; at once without a path.
    void PerformJump(const Action &onJumpComplete);
    void Cleanup();
    void OnHideCompleteCleanup();

    static void Describe(TypeDescription<BiscaneClimbPlayerTokensJumpController> type);

protected:
    void OnCreated() override { playerDefaultPosition = mainPlayerTokenTransform->LocalPosition(); }

private:
    // Path lengths that have fall areas of their own.
    static constexpr int32_t MINBISCANES = 4;
    static constexpr int32_t MAXBISCANES = 10;

    Routine AllTokensJump(Action onJumpComplete);
    void BuildPath(const Transform &parentPath);
    void PutPlayerOn(IBiscaneClimbStepPlatform &platform);
    void PutPlayerOnTopOf(Transform &parent);
    void ResetTokenImageTransform(const BiscaneClimbPlayerToken &token) const;
    void GiveWay(int32_t start);
    Vector3 FallPoint(const RectTransform &fallZone, const Transform &stone) const;
    static Vector3 RandomPointInArea(const RectTransform &area, bool isRandomY = true, float y = 0);
    // None where there is no such area.
    const RectTransform *RandomChildRectInFallAreaStep(int32_t step) const;

    Ref<RectTransform> mainPlayerTokenTransform;
    Ref<BiscaneClimbPlayerToken> mainPlayerToken;
    // For paths of 4 entries, 5 and so on. Their children are the places to land.
    std::vector<Ref<RectTransform>> fallArea;
    Ref<RectTransform> generalFallArea;
    // Who falls from up here lands anywhere.
    Ref<Transform> limitArea;
    Ref<BiscaneClimbJumpTween> jumpTween;
    Ref<BiscaneClimbBiscaneCrumble> biscaneCrumble;
    Ref<BiscaneClimbBounceBiscanesController> bounceBiscanesController;
    Ref<BiscaneClimbPlayerTokensBuilder> biscaneClimbPlayerTokensBuilder;
    Ref<BiscaneClimbFailNumberTween> failNumberTween;
    Ref<BiscaneClimbMainStepPlatform> mainStepPlatform;
    float timeBetweenJump = 0.05f;
    float timePreFall = 0.5f;

    BiscaneClimbVisualState cachedVisualState = BiscaneClimbVisualState::Inspect;
    int32_t cachedLastProgressInt = 0;
    int32_t cachedCurrentProgressInt = 0;
    int32_t cachedNumFailInt = 0;
    bool cachedIsChamp = false;
    Vector3 playerDefaultPosition;
    // The start, then a stone for each win.
    BiscaneClimbBounceBiscanesController::Path completePath;
    Routine jumping;
};

}
