#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

#include <array>
#include <memory_resource>
#include <vector>

namespace Hostside {

struct TappedPlace;

// Finds what the canvas on its object shows under a point. While it is switched off, nothing on that canvas can be
// touched. Derived classes may let points through.
class GraphicRaycaster : public Component {
public:
    // Adds what is hit, in any order.
    virtual void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits);

    static void Describe(TypeDescription<GraphicRaycaster> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
};

// Passes the player's input on to the objects on the canvases. A scene needs one of these; while there is none, or it
// is switched off, nothing can be touched.
class EventSystem final : public Component {
public:
    // The system that was enabled first, or null.
    static EventSystem *Current();

    SceneObject *SelectedObject() const { return selected.Get(); }
    // Null clears the selection.
    void SetSelectedObject(SceneObject *object);

    // Everything under the point, the topmost first.
    std::vector<RaycastHit> RaycastAll(const Vector2 &screen) const;
    // Whether something on a canvas takes touches at this point. Taps there are not meant for the world behind it, such
    // as a board.
    static bool TakesTouchAt(const Vector2 &screen);
    // All places where the player has tapped since he last made a pause. Nobody who goes on tapping can mean with that
    // what has only just come under his finger.
    static const std::vector<TappedPlace> &Taps();
    // How far a pointer must move before it drags, in pixels.
    float DragThreshold() const;

    static void Describe(TypeDescription<EventSystem> type);

    // Calls the handlers of this kind on one object. Returns whether there were any.
    template <typename Handler, typename... Args>
    static bool Send(SceneObject *object, void (Handler::*handle)(Args...), std::type_identity_t<Args>... args) {
        if (!object || !object->IsActiveInHierarchy())
            return false;
        bool isHandled = false;
        // The memory of the list is on the stack, since events are sent in every frame, and there are only a few
        // handlers.
        std::array<std::byte, 16 * sizeof(Handler *)> room;
        std::pmr::monotonic_buffer_resource memory(room.data(), room.size());
        std::pmr::vector<Handler *> handlers(&memory);
        handlers.reserve(8);
        ForEachHandler<Handler>(*object, [&handlers](Handler &handler) { handlers.push_back(&handler); });
        for (Handler *handler : handlers) {
            isHandled = true;
            // Another handler may have ended or disabled this one.
            if (TakesPart(*handler))
                Guarded([&] { (handler->*handle)(args...); });
        }
        return isHandled;
    }
    // Returns the object itself if it has such a handler, otherwise its nearest ancestor that has one.
    template <typename Handler>
    static SceneObject *FindHandler(SceneObject *object) {
        const Transform *level = object ? object->GetTransform() : nullptr;
        for (; level; level = level->Parent()) {
            bool isHandler = false;
            ForEachHandler<Handler>(*level->Host(), [&isHandler](Handler &) { isHandler = true; });
            if (isHandler)
                return level->Host();
        }
        return nullptr;
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    // A finger or a button, as this frame's input shows it.
    struct Contact {
        int pointerId;
        PointerButton button;
        Vector2 position;
        bool goesDown;
        bool goesUp;
        bool isCanceled;
    };

    template <typename Handler>
    static bool TakesPart(Handler &handler) {
        return dynamic_cast<Component &>(handler).IsActiveAndEnabled();
    }
    template <typename Handler, typename F>
    static void ForEachHandler(const SceneObject &object, F &&action) {
        for (const std::unique_ptr<Component> &component : object.Components()) {
            if (auto *handler = dynamic_cast<Handler *>(component.get()); handler && component->IsActiveAndEnabled())
                action(*handler);
        }
    }

    void OnUpdate() override;

    void FindContacts();
    // Fills `hits` with what lies under the point.
    void FindHits(const Vector2 &screen) const;
    PointerEvent &PointerOf(const Contact &contact);
    void Process(const Contact &contact);
    bool Rests(const PointerEvent &pointer, const Contact &contact) const;
    void Press(PointerEvent &pointer);
    void Move(PointerEvent &pointer);
    void Release(PointerEvent &pointer, bool isCanceled);
    static void Click(PointerEvent &pointer);
    void Hover(PointerEvent &pointer, SceneObject *object);
    void Scroll();

    Ref<SceneObject> selected;
    // When the objects under a resting pointer were last looked for, in seconds of real time.
    float lastLook = -1;
    // Handlers keep references to the events, so these stay where they are.
    std::vector<std::unique_ptr<PointerEvent>> pointers;
    // Cleared before each use, but their memory is reused.
    std::vector<Contact> contacts;
    mutable std::vector<RaycastHit> hits;
};

}

using namespace Hostside;
