#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"

#include "Engine/UI/Binding/ComponentDrivers.h"

namespace Tarrowby {

// Hands a popup's model to the components that show it. The popup gives the model in its Initialize, and tells when it
// has really been shown or hidden.
template <typename Model>
class AbstractCanvasComponentDriver : public Norvex::AbstractComponentDriver<Model>,
                                      public Norvex::IBindableCanvasComponent {
public:
    // Both do nothing, since the canvas calls them too early. The popup calls the …FromPopup functions instead.
    void OnShowComplete() override {}
    void OnHideComplete() override {}

    void OnShowCompleteFromPopup() { Tell(&Norvex::IBindableCanvasComponent::OnShowComplete); }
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

// Hands a popup's event to the components that show it. The next class does the same with a quest.
class EventModelComponentDriver final : public Norvex::AbstractComponentDriver<Norvex::IEventModel *> {
public:
    static void Describe(TypeDescription<EventModelComponentDriver> type);
};
class BaseQuestModelComponentDriver final : public Norvex::AbstractComponentDriver<IBaseQuestModel *> {
public:
    static void Describe(TypeDescription<BaseQuestModelComponentDriver> type);
};

}
