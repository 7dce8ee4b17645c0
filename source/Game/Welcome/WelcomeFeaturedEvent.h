#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/UI/Templates/UITemplateComponent.h"
#include "Game/Welcome/WelcomeItems.h"

namespace Tarrowby {

// The banner of an event or achievement. A tap closes the welcome screen and opens the popups of that event. The labels
// and images of its template may be null.
class WelcomeFeaturedEvent : public WelcomeFeaturedItem, public ITemplateComponentReleaser {
public:
    // Null if the model is gone.
    Norvex::IComponentHolder *EventModel() const { return eventModel.Get(); }
    // Call this just before Setup. Without a model, Setup takes the first one of the layout's eventModelType.
    void SetEventModel(Norvex::IComponentHolder *model) { eventModel = model; }

    void Setup(WelcomeFeaturedItemLayout &layout) override;
    void Forget() override { eventModel = nullptr; }
    void Bind() override;
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<WelcomeFeaturedEvent> type);

protected:
    virtual void BindBackgroundImage();
    virtual void BindForegroundImage();
    virtual void BindTitleText();
    virtual void BindDescriptionText();

    const WelcomeFeaturedEventItemLayout *EventLayout() const { return LayoutAs<WelcomeFeaturedEventItemLayout>(); }
    // Null if the model is of another class.
    template <typename T>
    T *ModelAs() const {
        return dynamic_cast<T *>(eventModel.Get());
    }
    // Throws a CastError if there is a model, but of another class than T.
    template <typename T>
    void RequireModel() const {
        if (EventModel() && !ModelAs<T>())
            throw CastError(Type::OfObject(*EventModel()).FullName() + " is not a " + Type::Of<T>().FullName());
    }
    void CloseCurrentPopup() const;

    Ref<Label> eventTitle;
    Ref<Label> eventDescription;
    Ref<Image> backgroundImage;
    Ref<Image> eventImage;

private:
    ShownModel eventModel;
};

// Gives the model to the components below it that show a quest.
class WelcomeFeaturedEventQuestComponentBinder : public WelcomeFeaturedEvent,
                                                 public Norvex::IComponentBinder,
                                                 public Norvex::IComponentBinderOf<IBaseQuestModel *> {
public:
    ~WelcomeFeaturedEventQuestComponentBinder() override;

    void Setup(WelcomeFeaturedItemLayout &layout) override;
    void Bind() override;
    void Unbind() override { UnbindComponents(); }

    void BindComponents() override;
    void UnbindComponents() override;
    void RegisterComponentToBind(Norvex::IBindableComponent &component) override;
    void UnregisterComponentToBind(Norvex::IBindableComponent &component) override {
        std::erase(components, &component);
    }

    static void Describe(TypeDescription<WelcomeFeaturedEventQuestComponentBinder> type);

protected:
    // The quest that the components show. If it is null, they aren't set up.
    virtual IBaseQuestModel *QuestForComponents() const { return ModelAs<IBaseQuestModel>(); }

private:
    std::vector<Norvex::IBindableComponent *> components;
};

}
