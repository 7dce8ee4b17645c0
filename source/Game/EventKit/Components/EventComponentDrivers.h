#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"

#include "Engine/UI/Binding/ComponentDrivers.h"

namespace Tarrowby {

// Between a popup of its own pace and the parts that show a model: the popup tells it when it has really been shown or
// hidden, and gives it the model in its Initialize.
template <typename Model>
class AbstractCanvasComponentDriver : public Norvex::AbstractComponentDriver<Model>,
                                      public Norvex::IBindableCanvasComponent {
public:
    // The canvas tells these too early.
    void OnShowComplete() override {}
    void OnHideComplete() override {}

    void OnShowCompleteFromPopup() { Tell(&Norvex::IBindableCanvasComponent::OnShowComplete); }
    // It also forgets the model.
    void OnHideCompleteFromPopup() {
        Tell(&Norvex::IBindableCanvasComponent::OnHideComplete);
        this->SetEventModel({});
    }

    static void Describe(TypeDescription<AbstractCanvasComponentDriver> type) {
        type.template Base<Norvex::AbstractComponentDriver<Model>>();
    }

private:
    void Tell(void (Norvex::IBindableCanvasComponent::*what)()) {
        for (size_t i = 0; i < this->Components().size(); ++i)
            if (const auto part = dynamic_cast<Norvex::IBindableCanvasComponent *>(this->Components()[i]))
                (part->*what)();
    }
};

// Each stands above the parts of a popup that show such a model.
class EventModelComponentDriver final : public Norvex::AbstractComponentDriver<Norvex::IEventModel *> {
public:
    static void Describe(TypeDescription<EventModelComponentDriver> type);
};
class BaseQuestModelComponentDriver final : public Norvex::AbstractComponentDriver<IBaseQuestModel *> {
public:
    static void Describe(TypeDescription<BaseQuestModelComponentDriver> type);
};

}
