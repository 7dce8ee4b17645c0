#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Window/Screen.h"

#include <optional>

// Components that give parts of the interface different layouts in portrait and landscape orientation.
namespace Norvex {

struct ScreenOrientationChangeEvent;

// Runs calls that designers have set, when the screen is turned, and once after the component was created.
class OrientationDetector : public Component {
public:
    enum class Orientation : int32_t { Portrait, Landscape };
    // A square screen counts as landscape.
    static Orientation CurrentOrientation();

    static void Describe(TypeDescription<OrientationDetector> type);

protected:
    void OnCreated() override;
    virtual void OnScreenTurned();

private:
    // Called with the orientation.
    EventList onOrientationChanged;
};

// Moves parts of a canvas. Designers have an OrientationDetector call Reposition.
class OrientationPositioner final : public Component {
public:
    // Distances from the edges of the parent.
    struct RectOffsets {
        float left = 0;
        float right = 0;
        float top = 0;
        float bottom = 0;
        static void Describe(TypeDescription<RectOffsets> type);
    };
    struct OrientationPosition {
        // Only a label for designers.
        std::string name;
        Ref<RectTransform> rectTransform;
        Vector2 portraitPosition;
        Vector2 landscapePosition;
        // Whether the anchors and the pivot change, too.
        bool overrideRefPoint = false;
        Vector2 anchorMinPortrait;
        Vector2 anchorMaxPortrait;
        Vector2 anchorPivotPortrait;
        Vector2 anchorMinLandscape;
        Vector2 anchorMaxLandscape;
        Vector2 anchorPivotLandscape;
        bool stretchesXPortrait = false;
        bool stretchesYPortrait = false;
        bool stretchesXLandscape = false;
        bool stretchesYLandscape = false;
        RectOffsets portraitOffsets;
        RectOffsets landscapeOffsets;
        static void Describe(TypeDescription<OrientationPosition> type);
    };

    void Reposition();

    static void Describe(TypeDescription<OrientationPositioner> type);

private:
    static void Place(const OrientationPosition &entry, RectTransform &rect);

    std::vector<OrientationPosition> positionComponents;
};

// Rotates transforms to suit portrait or landscape. Designers connect Apply to an OrientationDetector.
class OrientationRotator final : public Component {
public:
    // The rotations of one transform, in degrees.
    struct Orientation {
        Ref<Transform> target;
        Vector3 portraitRotation;
        Vector3 landscapeRotation;
        static void Describe(TypeDescription<Orientation> type);
    };

    void Apply();

    static void Describe(TypeDescription<OrientationRotator> type);

private:
    std::vector<Orientation> orientations;
};

// Scales transforms. Designers have an OrientationDetector call Apply.
class OrientationScaler final : public Component {
public:
    struct Orientation {
        Ref<Transform> target;
        Vector3 portraitScale = Vector3::One;
        Vector3 landscapeScale = Vector3::One;
        static void Describe(TypeDescription<Orientation> type);
    };

    void Apply();

    static void Describe(TypeDescription<OrientationScaler> type);

private:
    std::vector<Orientation> orientations;
};

// Runs calls that designers have set, when the size of the screen has changed, and once at the start.
class ScreenSizeDetector final : public Component {
public:
    Vector2Int CurrentSize() const { return Screen::Size(); }

    static void Describe(TypeDescription<ScreenSizeDetector> type);

private:
    void OnLateUpdate() override;

    bool updateEveryFrame = false;
    // Called with the size.
    EventList onScreenSizeChanged;
    std::optional<Vector2Int> priorSize;
};

// Activates some objects only in portrait orientation, and others only in landscape.
class ScreenOrientationChanger final : public CoreBehaviour {
public:
    static void Describe(TypeDescription<ScreenOrientationChanger> type);

protected:
    void OnStart() override;

private:
    void OnTurned(const ScreenOrientationChangeEvent &event);
    void Apply(ScreenOrientation orientation);

    std::vector<Ref<SceneObject>> portraitSceneObjects;
    std::vector<Ref<SceneObject>> landscapeSceneObjects;
    EventList onChangeToPortrait;
    EventList onChangeToLandscape;
};

}
