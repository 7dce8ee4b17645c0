#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

// Objects that live events and services place into the slots of a screen: a badge, a timer, a banner.
namespace Norvex {

// AbstractModelBindableObject<> is the common base class, without a model. With a T, the class keeps a model of that
// type.
template <typename T = void>
class AbstractModelBindableObject;

template <>
class AbstractModelBindableObject<void> : public Component {
public:
    // Raised when the slot that shows this object should choose its content again.
    Signal<AbstractModelBindableObject> OnLayoutUpdateRequested;

    // Called with the object's model, or with null if this is the default object of an otherwise empty slot.
    virtual void BindModel(Target *model) {}
    virtual void Activate() { Host()->SetActive(true); }
    virtual void Deactivate() { Host()->SetActive(false); }
    void RequestLayoutUpdate() { OnLayoutUpdateRequested.Raise(); }

    static void Describe(TypeDescription<AbstractModelBindableObject> type);
};

template <typename T>
class AbstractModelBindableObject : public AbstractModelBindableObject<> {
public:
    // A model of another class counts as null.
    void BindModel(Target *model) override { Model = dynamic_cast<T *>(model); }

protected:
    Ref<T> Model;
};

// An object without a model, which can only be shown and hidden.
class BasicModelBindableObject final : public AbstractModelBindableObject<> {
public:
    static void Describe(TypeDescription<BasicModelBindableObject> type);
};

// Tells objects the screen orientation, if they have a different layout for each.
class IScreenOrientationBinder {
public:
    virtual ~IScreenOrientationBinder() = default;
    virtual void BindScreenOrientation(ScreenOrientation orientation) = 0;
};

}
