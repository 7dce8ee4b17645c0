#pragma once

#include "Engine/UI/CoreBehaviour.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/SortingLayers.h"
#include "Hostside/Scene/EventList.h"

// Small scene components that designers put where they need them.
namespace Norvex {

// Lets designers wire calls to the changes of a state. Derived classes say what the state is.
class ToggleOnStateChange : public CoreBehaviour {
public:
    // Without a change nothing is called.
    void ProcessNewStateChange(bool newState);
    static void Describe(TypeDescription<ToggleOnStateChange> type);

protected:
    void OnStart() override;
    // The app is initialised.
    virtual void Initialize() {}
    void ProcessStateChange(bool state);

private:
    EventList onEnable;
    EventList onDisable;
    bool currentState = false;
};

// Tells the event bus when the app pauses and resumes.
class PauseDispatcher final : public Component {
public:
    static void Describe(TypeDescription<PauseDispatcher> type);

protected:
    void OnApplicationPause(bool isPaused) override;

private:
    // So the first resume is told, though no pause came before.
    bool currentPauseState = true;
};

// Gives the renderer on its object a place in the order of drawing.
class SortOrderSetter final : public Component {
public:
    static void Describe(TypeDescription<SortOrderSetter> type);

protected:
    void OnStart() override;

private:
    SortingLayerNumber SortingLayerName;
    int32_t SortingOrder = 0;
};

// Passes over clicks that follow too fast on the last one.
class SpamClickProtectedButton final : public Button {
public:
    // As if it had been clicked just now.
    void ActivateProtection();
    void OnPointerClick(PointerEvent &event) override;
    static void Describe(TypeDescription<SpamClickProtectedButton> type);

private:
    // In milliseconds since the scene was loaded.
    int32_t nonInteractableTime = 200;
    int32_t lastTimeClicked = 0;
};

}
