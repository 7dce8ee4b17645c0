#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/UI/Tutorials/TutorialCutouts.h"
#include "Engine/UI/Tutorials/TutorialPopupData.h"
#include "Foundation/Signal.h"

#include <vector>

// Events between the tutorial manager, the commands of a step, and the components on the screen.
namespace Norvex {

// The code that handles the event must call back when it has finished: the step waits for it.
template <typename Self>
struct BaseTutorialEvent : GameEvent<Self> {
    Action onComplete;
};

struct TutorialStarted : ContextlessEvent {};
// All commands of a step have run.
struct FinishedTutorialStep : ContextlessEvent {};
// The last queued tutorial has ended.
struct TutorialFinished : ContextlessEvent {};
// Removes everything that a tutorial shows: for good, or because its current step is about to run again.
struct ResetTutorialComponents : GameEvent<ResetTutorialComponents> {
    explicit ResetTutorialComponents(bool refreshing = false) : refreshing(refreshing) {}
    bool refreshing;
};

struct ShowTutorialComponent : GameEvent<ShowTutorialComponent> {
    ComponentDataId componentId;
    Ref<AnimatorViewParameter> animTrigger;
};
struct HideTutorialComponent : GameEvent<HideTutorialComponent> {
    ComponentDataId componentId;
};

struct ShowTutorialOverlay : BaseTutorialEvent<ShowTutorialOverlay> {
    // If empty, the player can't touch anything. The sender owns the cutouts.
    std::vector<Ref<ITutorialCutout>> cutouts;
    std::string sortingLayerName;
    bool useCustomOverlayColor = false;
    Color32 customOverlayColor{0, 0, 0};
};
struct UpdateTutorialOverlayCutouts : BaseTutorialEvent<UpdateTutorialOverlayCutouts> {
    bool ClearOlderCutouts = false;
    std::vector<Ref<ITutorialCutout>> NewCutouts;
};
struct ShowTutorialOverlayV2 : BaseTutorialEvent<ShowTutorialOverlayV2> {
    std::vector<Ref<ITutorialCutoutV2>> cutouts;
    std::string sortingLayerName;
};
struct UpdateTutorialOverlayV2Cutouts : BaseTutorialEvent<UpdateTutorialOverlayV2Cutouts> {
    bool ClearOlderCutouts = false;
    std::vector<Ref<ITutorialCutoutV2>> NewCutouts;
};
// Hides either kind of overlay.
struct HideTutorialOverlay : BaseTutorialEvent<HideTutorialOverlay> {};

struct ShowTutorialPopup : BaseTutorialEvent<ShowTutorialPopup> {
    TutorialPopupData data;
    ComponentDataId parentComponent;
};
// Hides all tutorial popups.
struct HideTutorialPopup : BaseTutorialEvent<HideTutorialPopup> {};
struct TutorialPopupHidden : BaseTutorialEvent<TutorialPopupHidden> {};
// The player has pressed the button of a speech bubble.
struct NextTutorialStep : BaseTutorialEvent<NextTutorialStep> {};

struct ShowTutorialBoardHint : BaseTutorialEvent<ShowTutorialBoardHint> {
    std::vector<Vector2Int> TileGridKeys;
};

}
