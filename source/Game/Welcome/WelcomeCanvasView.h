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

// A section of the welcome screen. Its items come from the templates of the welcome service, or from components of the
// live events' models.
class WelcomeSection : public CanvasComponentContainer {
public:
    // Overrides of these two call the base class first.
    virtual void Setup();
    virtual void Cleanup();

    static void Describe(TypeDescription<WelcomeSection> type);

protected:
    void OnCreated() override;

    // Adds an item whose template may still be loading: then it appears in its place later, unless the screen has
    // closed by then.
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
        // The component that has made the item; null if the factory has made it.
        Ref<UITemplateComponent> madeBy;
        bool isFromFactory = false;
    };
    void Place(size_t place, const Entry &entry);
    void GiveBack(const Entry &entry);

    Ref<Transform> contentContainer;

    std::unique_ptr<WelcomeScreenFactory> welcomeFactory;
    Norvex::ServiceRef<IWelcomeService> welcomeManager;
    Ref<WelcomeCanvasView> canvasView;
    // In the order of the screen. The item is null while it is still loading.
    std::vector<Entry> entries;
    bool showing = false;
    // Counts the openings, so that items of an earlier one aren't added to this one.
    int32_t openings = 0;
};

// The list of events and achievements.
class WelcomeEventSection final : public WelcomeSection, public Norvex::IComponentBinderOf<Norvex::IComponentHolder> {
public:
    void Setup() override;

    static void Describe(TypeDescription<WelcomeEventSection> type);

private:
    WelcomeItem *MakeFrom(UITemplateComponent &component, Norvex::IComponentHolder &model) override;

    // May be missing.
    Ref<ScrollView> scrollRect;
};

// The carousel with the banners that the welcome service has planned.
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

    // If null, the banners are put into the container.
    Ref<Carousel> carousel;
};

}
