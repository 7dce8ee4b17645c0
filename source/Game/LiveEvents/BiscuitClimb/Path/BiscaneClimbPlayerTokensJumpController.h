#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbBounce.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbCrumble.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerTokensBuilder.h"
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbTweens.h"

namespace Tarrowby {

// What the player sees on the path when the popup opens: the current state, his fall, or his climb.
enum class BiscaneClimbVisualState : int32_t { Inspect, Failure, Success };

// Puts the player and his rivals on the path, and plays what is new since he last saw it: he jumps or falls, losing
// rivals fall, their stone breaks, and the others jump on.
class BiscaneClimbPlayerTokensJumpController final : public Component {
public:
    // The stones are the children of parentPath. The last two parameters are the player's wins as last shown, and now.
    void Initialize(IBiscaneClimbSubQuestModel &subQuest, const Transform &parentPath,
                    BiscaneClimbVisualState visualState, int32_t lastProgressInt, int32_t currentProgressInt);
    // Starts the jumps. Calls back while the last tokens are still in the air, or at once if there is no path.
    void PerformJump(const Action &onJumpComplete);
    void Cleanup();
    void OnHideCompleteCleanup();

    static void Describe(TypeDescription<BiscaneClimbPlayerTokensJumpController> type);

protected:
    void OnCreated() override { playerDefaultPosition = mainPlayerTokenTransform->LocalPosition(); }

private:
    // The fewest and the most platforms, including the start, of a path that has its own fall area. Other paths share
    // one.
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
    // Returns a random landing place in fallArea[step], or null if there is none.
    const RectTransform *RandomChildRectInFallAreaStep(int32_t step) const;

    Ref<RectTransform> mainPlayerTokenTransform;
    Ref<BiscaneClimbPlayerToken> mainPlayerToken;
    // One area for paths of 4 platforms, one for 5 and so on. Players fall into one of its children.
    std::vector<Ref<RectTransform>> fallArea;
    Ref<RectTransform> generalFallArea;
    // Players who fall from above this height land anywhere in generalFallArea.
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
