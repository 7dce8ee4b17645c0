#pragma once

#include "Game/EventKit/Popups/QuestPopupParts.h"

namespace Tarrowby {

// Lists the components of a popup that show one quest, so that the popup can set them up, bind and unbind them
// together. It is a field of the popup, which has one for each quest.
template <std::derived_from<IBaseQuestModel> TQuest>
class BaseQuestComponentBinder {
public:
    void Setup(TQuest *quest) {
        for (const Ref<QuestBindableComponent> &component : components)
            component->Setup(quest);
    }
    void Bind() {
        for (const Ref<QuestBindableComponent> &component : components)
            component->Bind();
    }
    void Unbind() {
        for (const Ref<QuestBindableComponent> &component : components)
            component->Unbind();
    }

    // The components of the class TPart, in their order.
    template <typename TPart>
    std::vector<TPart *> GetComponentBinder() const {
        std::vector<TPart *> found;
        for (const Ref<QuestBindableComponent> &component : components)
            if (const auto part = dynamic_cast<TPart *>(component.Get()))
                found.push_back(part);
        return found;
    }

    static void Describe(TypeDescription<BaseQuestComponentBinder> type) {
        type.template Field<&BaseQuestComponentBinder::components>("components");
    }

private:
    std::vector<Ref<QuestBindableComponent>> components;
};

using QuestComponentBinder = BaseQuestComponentBinder<IBaseQuestModel>;

// The base of components that a popup's BaseQuestComponentBinder sets up. Unlike other bindable components, they don't
// register with the binder of their screen.
class QuestComponent : public QuestBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<QuestComponent> type);

protected:
    void OnCreated() override {}
};

}
