#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/UI/Tutorials/TutorialCutouts.h"
#include "Engine/UI/Tutorials/TutorialPopupData.h"
#include "Foundation/Signal.h"

#include <vector>

// How the tutorial manager and the commands of a step talk to what is on the screen.
namespace Norvex {

// Whoever carries it out calls back when that is done: the step waits for it.
template <typename Self>
struct BaseTutorialEvent : GameEvent<Self> {
    Action onComplete;
};

struct TutorialStarted : ContextlessEvent {};
// The commands of a step have run.
struct FinishedTutorialStep : ContextlessEvent {};
// The last one that was queued.
struct TutorialFinished : ContextlessEvent {};
// All that a tutorial shows goes: for good, or because its present step is about to run again.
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
    // Without any, nothing may be touched. They belong to the sender.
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
// Of either kind.
struct HideTutorialOverlay : BaseTutorialEvent<HideTutorialOverlay> {};

struct ShowTutorialPopup : BaseTutorialEvent<ShowTutorialPopup> {
    TutorialPopupData data;
    ComponentDataId parentComponent;
};
// All that are shown.
struct HideTutorialPopup : BaseTutorialEvent<HideTutorialPopup> {};
struct TutorialPopupHidden : BaseTutorialEvent<TutorialPopupHidden> {};
// The button of a speech bubble was pressed.
struct NextTutorialStep : BaseTutorialEvent<NextTutorialStep> {};

struct ShowTutorialBoardHint : BaseTutorialEvent<ShowTutorialBoardHint> {
    std::vector<Vector2Int> TileGridKeys;
};

}
