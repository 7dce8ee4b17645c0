#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

// What live events and services place into the slots of a screen: a badge, a timer, a banner.
namespace Norvex {

// AbstractModelBindableObject<> is the base of all; the others keep a model of their class.
template <typename T = void>
class AbstractModelBindableObject;

template <>
class AbstractModelBindableObject<void> : public Component {
public:
    // It wants its slot to be filled anew.
    Signal<AbstractModelBindableObject> OnLayoutUpdateRequested;

    // None for the object that a slot shows by default.
    virtual void BindModel(Target *model) {}
    virtual void Activate() { Host()->SetActive(true); }
    virtual void Deactivate() { Host()->SetActive(false); }
    void RequestLayoutUpdate() { OnLayoutUpdateRequested.Raise(); }

    static void Describe(TypeDescription<AbstractModelBindableObject> type);
};

template <typename T>
class AbstractModelBindableObject : public AbstractModelBindableObject<> {
public:
    // A model of another class counts as none.
    void BindModel(Target *model) override { Model = dynamic_cast<T *>(model); }

protected:
    Ref<T> Model;
};

// Only shows and hides.
class BasicModelBindableObject final : public AbstractModelBindableObject<> {
public:
    static void Describe(TypeDescription<BasicModelBindableObject> type);
};

// For those that lay themselves out for each way of holding the screen.
class IScreenOrientationBinder {
public:
    virtual ~IScreenOrientationBinder() = default;
    virtual void BindScreenOrientation(ScreenOrientation orientation) = 0;
};

}
