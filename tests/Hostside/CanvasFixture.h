#pragma once

#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

#include <ostream>

namespace Foundation {
inline void PrintTo(const Rect &rect, std::ostream *out) {
    *out << "(" << rect.x << ", " << rect.y << ", " << rect.width << ", " << rect.height << ")";
}
}

// For tests of interfaces: an overlay canvas on a screen of 1000 by 1000 pixels. A canvas unit is one pixel.
class CanvasTest : public StageTest {
protected:
    CanvasTest() {
        Screen::SetSize({1000, 1000});
        SceneObject::New("Events")->AddComponent<EventSystem>();
        canvas = SceneObject::New("Canvas")->AddComponent<Canvas>();
        canvas->AddComponent<GraphicRaycaster>();
    }

    // The area is relative to the lower left corner of the parent, which is the canvas by default.
    template <typename T>
    T *Add(const Rect &area, const Component *parent = nullptr) {
        SceneObject *object = SceneObject::New<RectTransform>("Child", (parent ? parent : canvas)->GetTransform());
        T *component = object->AddComponent<T>();
        RectTransform &rect = *RectOf(component);
        rect.SetAnchorMin({});
        rect.SetAnchorMax({});
        rect.SetPivot({});
        rect.SetSizeDelta(area.Size());
        rect.SetAnchoredPosition(area.Position());
        return component;
    }
    static RectTransform *RectOf(const Component *component) {
        return static_cast<RectTransform *>(component->GetTransform());
    }
    // The component's area on the screen.
    static Rect AreaOf(const Component *component) {
        const std::array<Vector3, 4> corners = RectOf(component)->WorldCorners();
        return Rect::MinMax(corners[0].XY(), corners[2].XY());
    }

    void Touch(TouchPhase phase, const Vector2 &point) {
        Input::PostTouch(phase, point);
        Step();
    }
    void Tap(const Vector2 &point) {
        Touch(TouchPhase::Began, point);
        Touch(TouchPhase::Ended, point);
    }
    void Drag(const Vector2 &from, const Vector2 &to, int frames = 4) {
        Touch(TouchPhase::Began, from);
        for (int i = 1; i <= frames; ++i)
            Touch(TouchPhase::Moved, Math::Lerp(from, to, float(i) / float(frames)));
        Touch(TouchPhase::Ended, to);
    }

    Canvas *canvas;
};
