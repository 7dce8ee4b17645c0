#pragma once

#include "Game/UI/Binding/CanvasComponents.h"
#include "Game/Welcome/WelcomeScreenFactory.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class ScrollView;
}

namespace Tarrowby {

class Carousel;
class CarouselSwipeScroller;
class IWelcomeService;
class WelcomeSection;

// The welcome screen itself, in its popup: fills its sections before it is shown, and empties them when it has gone.
class WelcomeCanvasView final : public Norvex::CanvasView {
public:
    void Setup();
    void Cleanup();

    static void Describe(TypeDescription<WelcomeCanvasView> type);

protected:
    void OnCreated() override;

private:
    void TellSections(void (WelcomeSection::*what)());

    std::vector<Ref<CarouselSwipeScroller>> carouselSwipeScrollers;
};

// What stands in it: items from the templates of the welcome service, or from components of the models.
class WelcomeSection : public CanvasComponentContainer {
public:
    // Calls of derived classes begin with this one.
    virtual void Setup();
    virtual void Cleanup();

    static void Describe(TypeDescription<WelcomeSection> type);

protected:
    void OnCreated() override;

    // Its template may still be loaded: then the item comes to its place later, unless the screen has closed by that
    // time.
    template <typename Brought>
    void AddFrom(Brought &component, Norvex::IComponentHolder &model);
    virtual WelcomeItem *MakeFrom(UITemplateComponent &component, Norvex::IComponentHolder &model) = 0;
    void AddFromFactory(WelcomeItem &item);
    virtual void Show(SceneObject &object) {}
    virtual void Remove(SceneObject &object) {}

    WelcomeScreenFactory &Factory() { return *welcomeFactory; }
    IWelcomeService &Service() { return *welcomeManager; }
    Transform *Container() const { return contentContainer.Get(); }

private:
    struct Entry {
        Ref<WelcomeItem> item;
        // None for one of the factory's.
        Ref<UITemplateComponent> madeBy;
        bool isFromFactory = false;
    };
    void Place(size_t place, const Entry &entry);
    void GiveBack(const Entry &entry);

    Ref<Transform> contentContainer;

    std::unique_ptr<WelcomeScreenFactory> welcomeFactory;
    Norvex::ServiceRef<IWelcomeService> welcomeManager;
    Ref<WelcomeCanvasView> canvasView;
    // In their order, without an item where that is still to come.
    std::vector<Entry> entries;
    bool showing = false;
    // What was asked for at an earlier opening doesn't come to this one.
    int32_t openings = 0;
};

// The list of tiles.
class WelcomeEventSection final : public WelcomeSection, public Norvex::IComponentBinderOf<Norvex::IComponentHolder> {
public:
    void Setup() override;

    static void Describe(TypeDescription<WelcomeEventSection> type);

private:
    WelcomeItem *MakeFrom(UITemplateComponent &component, Norvex::IComponentHolder &model) override;

    // May be missing.
    Ref<ScrollView> scrollRect;
};

// The banners, by the plan of the welcome service.
class WelcomeFeaturedSection final : public WelcomeSection,
                                     public Norvex::IComponentBinderOf<WelcomeFeaturedItemLayout> {
public:
    void Setup() override;

    static void Describe(TypeDescription<WelcomeFeaturedSection> type);

private:
    WelcomeItem *MakeFrom(UITemplateComponent &component, Norvex::IComponentHolder &model) override;
    void Show(SceneObject &object) override;
    void Remove(SceneObject &object) override;

    bool AddBanner(WelcomeFeaturedItemLayout *layout, Norvex::IComponentHolder *model = nullptr);
    bool AddEvent(Norvex::IComponentHolder &model);

    // Without one, the banners stand in the container.
    Ref<Carousel> carousel;
};

}
