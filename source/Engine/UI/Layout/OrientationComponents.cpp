/*
 * Adapts scenes to portrait or landscape. OrientationDetector and ScreenSizeDetector notice
 * changes and invoke event lists, while the positioner, rotator and scaler only act when their
 * method is called, and then ask for the current orientation themselves. ScreenOrientationChanger
 * does both: it listens on the event bus and switches objects on and off. It goes by the reported
 * ScreenOrientation, whereas the others that depend on orientation compare the screen's width and
 * height.
 */
#include "Engine/UI/Layout/OrientationComponents.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

static bool IsPortrait() {
    return OrientationDetector::CurrentOrientation() == OrientationDetector::Orientation::Portrait;
}

OrientationDetector::Orientation OrientationDetector::CurrentOrientation() {
    // A square screen counts as landscape.
    return ScreenManager::Width() >= ScreenManager::Height() ? Orientation::Landscape : Orientation::Portrait;
}

void OrientationDetector::OnCreated() {
    Services::Event()->AddEventHandler<ScreenOrientationChangeEvent>(this, &OrientationDetector::OnScreenTurned);
    // Reports the orientation once without waiting for a turn, so that listeners start out right.
    // The delay of a frame lets other objects finish their creation first.
    if (const auto async = Services::Async())
        async->OnNextFrame(Delegate(this, &OrientationDetector::OnScreenTurned));
}

// Takes no event argument, so it can serve both the bus and the next-frame call. The orientation
// is worked out anew each time, and listeners get it as a number.
void OrientationDetector::OnScreenTurned() { onOrientationChanged.Invoke(static_cast<int32_t>(CurrentOrientation())); }

// Can be called repeatedly: it sets absolute values from the entries and adds nothing to the
// present ones. An entry without a rect is reported and skipped, and the rest are still placed.
void OrientationPositioner::Reposition() {
    for (const OrientationPosition &entry : positionComponents) {
        if (entry.rectTransform)
            Place(entry, *entry.rectTransform);
        else
            Console::Warning(Name() + " positionComponents contains null uiComponent or uiComponent with null "
                                      "rectTransform ");
    }
}

// The order matters. Offsets and position are measured from the anchors and the pivot, so these
// are set first; the position comes last.
void OrientationPositioner::Place(const OrientationPosition &entry, RectTransform &rect) {
    const bool isPortrait = IsPortrait();
    // Without the override, the rect keeps its anchors and pivot in both orientations, and the
    // values below refer to those.
    if (entry.overrideRefPoint) {
        rect.SetAnchorMin(isPortrait ? entry.anchorMinPortrait : entry.anchorMinLandscape);
        rect.SetAnchorMax(isPortrait ? entry.anchorMaxPortrait : entry.anchorMaxLandscape);
        rect.SetPivot(isPortrait ? entry.anchorPivotPortrait : entry.anchorPivotLandscape);
    }
    const RectOffsets &offsets = isPortrait ? entry.portraitOffsets : entry.landscapeOffsets;
    if (isPortrait ? entry.stretchesXPortrait : entry.stretchesXLandscape) {
        // The entry holds margins that count inwards, but OffsetMax counts to the right, hence the
        // minus. With anchors at both edges of a parent 1000 wide, left 10 and right 20 make the
        // rect run from 10 to 980. The y parts are passed back unchanged.
        rect.SetOffsetMin({offsets.left, rect.OffsetMin().y});
        rect.SetOffsetMax({-offsets.right, rect.OffsetMax().y});
    }
    if (isPortrait ? entry.stretchesYPortrait : entry.stretchesYLandscape) {
        // The same for the vertical axis: OffsetMax counts upwards, so a top margin of 30 becomes
        // -30. Reading the x parts anew keeps what the horizontal step has just set.
        rect.SetOffsetMin({rect.OffsetMin().x, offsets.bottom});
        rect.SetOffsetMax({rect.OffsetMax().x, -offsets.top});
    }
    // Set for both axes, including those that stretch, so an entry's position has to fit its
    // offsets.
    rect.SetAnchoredPosition(isPortrait ? entry.portraitPosition : entry.landscapePosition);
}

void OrientationRotator::Apply() {
    // Entries without a target are skipped silently, unlike in OrientationPositioner. The angles
    // replace the local rotation, so applying them again changes nothing.
    for (const Orientation &entry : orientations)
        if (entry.target)
            entry.target->SetLocalEulerAngles(IsPortrait() ? entry.portraitRotation : entry.landscapeRotation);
}

void OrientationScaler::Apply() {
    // Replaces the local scale instead of multiplying it, so repeated calls don't add up.
    for (const Orientation &entry : orientations)
        if (entry.target)
            entry.target->SetLocalScale(IsPortrait() ? entry.portraitScale : entry.landscapeScale);
}

void ScreenSizeDetector::OnLateUpdate() {
    // With updateEveryFrame, listeners are called on each late update even if the size is the
    // same.
    if (priorSize == CurrentSize() && !updateEveryFrame)
        return;
    // Remembered before the listeners run, so that a change is reported once.
    priorSize = CurrentSize();
    onScreenSizeChanged.Invoke(Value::Box(*priorSize));
}

void ScreenOrientationChanger::OnStart() {
    Services::Event()->AddEventHandler<ScreenOrientationChangeEvent>(this, &ScreenOrientationChanger::OnTurned);
    // The event only tells of later turns, so the present orientation is applied here. It needs
    // the screen manager to be available when the component starts.
    Apply(ServiceRef<IScreenManager>()->CurrentScreenOrientation());
}

void ScreenOrientationChanger::OnTurned(const ScreenOrientationChangeEvent &event) {
    // Uses the orientation that the event carries instead of asking the screen manager again.
    Apply(event.NewScreenOrientation);
}

void ScreenOrientationChanger::Apply(ScreenOrientation orientation) {
    const bool isPortrait = orientation == ScreenOrientation::Portrait;
    // Only Portrait and LandscapeLeft have an effect. For any other value the objects stay as they
    // are, and neither event list is invoked.
    if (!isPortrait && orientation != ScreenOrientation::LandscapeLeft)
        return;
    // Switching off comes first, so an object that is in both lists ends up active. The event list
    // is invoked last, when the objects have already been switched.
    for (const Ref<SceneObject> &object : isPortrait ? landscapeSceneObjects : portraitSceneObjects)
        if (object)
            object->SetActive(false);
    for (const Ref<SceneObject> &object : isPortrait ? portraitSceneObjects : landscapeSceneObjects)
        if (object)
            object->SetActive(true);
    (isPortrait ? onChangeToPortrait : onChangeToLandscape).Invoke();
}

// --- Descriptions ---

void OrientationDetector::Describe(TypeDescription<OrientationDetector> type) {
    type.Base<Component>().Fields<&OrientationDetector::onOrientationChanged>();
}
void OrientationPositioner::RectOffsets::Describe(TypeDescription<RectOffsets> type) {
    type.Fields<&RectOffsets::left, &RectOffsets::right, &RectOffsets::top, &RectOffsets::bottom>();
}
void OrientationPositioner::OrientationPosition::Describe(TypeDescription<OrientationPosition> type) {
    using Self = OrientationPosition;
    type.Fields<&Self::name, &Self::rectTransform, &Self::portraitPosition, &Self::landscapePosition,
                &Self::overrideRefPoint, &Self::anchorMinPortrait, &Self::anchorMaxPortrait, &Self::anchorPivotPortrait,
                &Self::anchorMinLandscape, &Self::anchorMaxLandscape, &Self::anchorPivotLandscape,
                &Self::stretchesXPortrait, &Self::stretchesYPortrait, &Self::stretchesXLandscape,
                &Self::stretchesYLandscape, &Self::portraitOffsets, &Self::landscapeOffsets>();
}
void OrientationPositioner::Describe(TypeDescription<OrientationPositioner> type) {
    using Self = OrientationPositioner;
    // The component has no trigger of its own. Reposition is listed as a method so that it can be
    // called from outside, as Apply is for the rotator and the scaler.
    type.Base<Component>().Fields<&Self::positionComponents>().Methods<&Self::Reposition>();
}
void OrientationRotator::Orientation::Describe(TypeDescription<Orientation> type) {
    type.Fields<&Orientation::target, &Orientation::portraitRotation, &Orientation::landscapeRotation>();
}
void OrientationRotator::Describe(TypeDescription<OrientationRotator> type) {
    type.Base<Component>().Fields<&OrientationRotator::orientations>().Methods<&OrientationRotator::Apply>();
}
void OrientationScaler::Orientation::Describe(TypeDescription<Orientation> type) {
    type.Fields<&Orientation::target, &Orientation::portraitScale, &Orientation::landscapeScale>();
}
void OrientationScaler::Describe(TypeDescription<OrientationScaler> type) {
    type.Base<Component>().Fields<&OrientationScaler::orientations>().Methods<&OrientationScaler::Apply>();
}
void ScreenSizeDetector::Describe(TypeDescription<ScreenSizeDetector> type) {
    // Only the settings are listed; priorSize is left out because it is state of the running
    // component.
    type.Base<Component>().Fields<&ScreenSizeDetector::updateEveryFrame, &ScreenSizeDetector::onScreenSizeChanged>();
}
void ScreenOrientationChanger::Describe(TypeDescription<ScreenOrientationChanger> type) {
    // Lists no methods, since this component subscribes to the orientation event itself in
    // OnStart.
    type.Base<CoreBehaviour>()
        .Fields<&ScreenOrientationChanger::portraitSceneObjects, &ScreenOrientationChanger::landscapeSceneObjects,
                &ScreenOrientationChanger::onChangeToPortrait, &ScreenOrientationChanger::onChangeToLandscape>();
}
DESCRIBED_TYPE(OrientationDetector, "Norvex.OrientationDetector")
DESCRIBED_TYPE(OrientationPositioner, "Norvex.OrientationPositioner")
DESCRIBED_TYPE(OrientationRotator, "Norvex.OrientationRotator")
DESCRIBED_TYPE(OrientationScaler, "Norvex.OrientationScaler")
DESCRIBED_TYPE(ScreenSizeDetector, "Norvex.ScreenSizeDetector")
DESCRIBED_TYPE(ScreenOrientationChanger, "Norvex.ScreenOrientationChanger")
DESCRIBED_ENUM(OrientationDetector::Orientation, "Norvex.OrientationDetector.Orientation",
               {"Portrait", OrientationDetector::Orientation::Portrait},
               {"Landscape", OrientationDetector::Orientation::Landscape})

}
