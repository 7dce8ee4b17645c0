#pragma once

#include "Game/EventKit/Popups/QuestPopupParts.h"

namespace Tarrowby {

// The parts of a popup that show one quest, where the popup itself sets them up, binds and unbinds them: one binder for
// each quest. It is a field of the popup.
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

    // Those of this class, in their order.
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

// The base of such parts. Nobody else binds them.
class QuestComponent : public QuestBindableComponent {
public:
    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<QuestComponent> type);

protected:
    void OnCreated() override {}
};

}
