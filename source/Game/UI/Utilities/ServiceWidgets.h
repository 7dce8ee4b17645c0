#pragma once

#include "Game/UI/Utilities/ServiceAction.h"

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// Templates for the widgets of a ServiceAction: one shows the action's status, the other has a button that starts the
// action. Each group of actions combines them into base classes of its own.
namespace Tarrowby {

template <typename Base>
class StatusWidget : public Base {
public:
    void SetStatus(std::string value) override {
        Base::SetStatus(std::move(value));
        if (statusText)
            statusText->SetText(Base::Status());
    }

    static void Describe(TypeDescription<StatusWidget> type);

private:
    Ref<Label> statusText;
};

// A widget with a start button, which is disabled during a run.
template <typename Base>
class StartableWidget : public Base {
public:
    void ExecuteAction() override;

    static void Describe(TypeDescription<StartableWidget> type);

protected:
    void OnCreated() override;
    void HandleActionComplete() override;
    virtual void OnStartButtonPressed() { ExecuteAction(); }

    // Covers the widget while it can't be used.
    Ref<SceneObject> inActiveOverlay;

private:
    Ref<Button> startButton;
};

// Dispatches an OnButtonPressedEvent with the name of the widget's class.
void ReportStartOf(const ServiceAction &widget);

class ServiceUIWidgetBase : public StatusWidget<ServiceAction> {
public:
    static void Describe(TypeDescription<ServiceUIWidgetBase> type);
};

class ServiceActionUIWidget : public StartableWidget<ServiceUIWidgetBase> {
public:
    virtual void OnStartButtonClicked();

    static void Describe(TypeDescription<ServiceActionUIWidget> type);

protected:
    void OnStartButtonPressed() override { OnStartButtonClicked(); }
};

// --- Implementation ---

template <typename Base>
void StartableWidget<Base>::OnCreated() {
    Base::OnCreated();
    if (startButton)
        startButton->Clicked.Add(Delegate(this, &StartableWidget::OnStartButtonPressed));
}

template <typename Base>
void StartableWidget<Base>::ExecuteAction() {
    if (this->IsRunning())
        return;
    if (startButton)
        startButton->SetInteractable(false);
    Base::ExecuteAction();
    // Enables the button again if there was nothing to do, or if the action is already done.
    if (startButton && !this->request)
        startButton->SetInteractable(true);
}

template <typename Base>
void StartableWidget<Base>::HandleActionComplete() {
    Base::HandleActionComplete();
    if (startButton)
        startButton->SetInteractable(true);
}

template <typename Base>
void StatusWidget<Base>::Describe(TypeDescription<StatusWidget> type) {
    type.template Base<Base>().template Field<&StatusWidget::statusText>("statusText");
}
template <typename Base>
void StartableWidget<Base>::Describe(TypeDescription<StartableWidget> type) {
    type.template Base<Base>()
        .template Field<&StartableWidget::startButton>("startButton")
        .template Field<&StartableWidget::inActiveOverlay>("inActiveOverlay");
}

}
