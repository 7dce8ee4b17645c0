/*
 * Fills the sections of the welcome screen with tiles and banners, and takes them back when it
 * closes. The view passes Setup and Cleanup on to its registered sections. Each section keeps a
 * list of entries in screen order, in which an item whose template is still loading has its place
 * reserved; Place later puts it there and moves the following items behind it. The derived
 * sections choose the models and layouts, while the base class handles late loading, order and the
 * return of each item to its maker.
 */
#include "Game/Welcome/WelcomeCanvasView.h"

#include "Game/UI/Carousel/CarouselScrollers.h"
#include "Game/Welcome/IWelcomeService.h"
#include "Game/Welcome/WelcomeFeaturedEvent.h"
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

using namespace Norvex;

// --- The screen ---

void WelcomeCanvasView::OnCreated() {
    CanvasView::OnCreated();
    // The scrollers are collected only once, so one that is added below the screen later isn't
    // reset by Setup.
    for (CarouselSwipeScroller *scroller : GetComponentsInChildren<CarouselSwipeScroller>(true))
        carouselSwipeScrollers.emplace_back(scroller);
}

void WelcomeCanvasView::TellSections(void (WelcomeSection::*what)()) {
    // The size is read again on each pass and no iterator is held, so the list may grow while a
    // section is being called. The call through the member pointer is virtual and reaches the
    // overrides.
    for (size_t i = 0; i < RegisteredComponents().size(); ++i) {
        if (const auto section = dynamic_cast<WelcomeSection *>(RegisteredComponents()[i]))
            (section->*what)();
    }
}

void WelcomeCanvasView::Setup() {
    TellSections(&WelcomeSection::Setup);
    // The scrollers are reset after the sections are filled, so that they start from the new
    // contents, not from those of the last opening.
    for (const Ref<CarouselSwipeScroller> &scroller : carouselSwipeScrollers)
        scroller->Reset();
}

void WelcomeCanvasView::Cleanup() { TellSections(&WelcomeSection::Cleanup); }

// --- Sections ---

void WelcomeSection::OnCreated() {
    CanvasComponentContainer::OnCreated();
    // May find nothing; AddFrom checks for null before it refreshes the view.
    canvasView = GetComponentInParent<WelcomeCanvasView>(true);
    welcomeFactory = welcomeManager->CreateWelcomeScreenFactory(contentContainer.Get());
}

void WelcomeSection::Setup() {
    // The popup is used again, and closing it with ForceClose doesn't clean up.
    Cleanup();
    // Must be set before items are added: a template that is already loaded calls back at once,
    // and its item would be dropped.
    showing = true;
    ++openings;
}

void WelcomeSection::Cleanup() {
    // Cleared first, so that a template arriving after the closing adds nothing.
    showing = false;
    // The list is emptied before the first item is given back, so a second Cleanup finds nothing
    // to return twice.
    for (const Entry &entry : std::exchange(entries, {}))
        GiveBack(entry);
}

template <typename Brought>
void WelcomeSection::AddFrom(Brought &component, IComponentHolder &model) {
    // The empty entry reserves the place. If A and C are ready but B is still loading, the entries
    // are A, empty, C, and B later goes to index 1. The index stays valid because entries are only
    // appended during one opening.
    const size_t place = entries.size();
    entries.emplace_back();
    const auto onLoaded = [this, place, opening = openings](IComponentHolder *holder, Brought &loaded,
                                                            bool isImmediate) {
        // If the screen was closed and opened again during the load, showing is true but opening
        // is, say, 1 and openings 2, so the old item is dropped. ShouldShow is asked again only
        // after a wait, since callers have checked it just before AddFrom.
        if (!showing || opening != openings || (!isImmediate && !loaded.ShouldShow(*holder)))
            return;
        WelcomeItem *item = MakeFrom(loaded, *holder);
        // The entry then stays empty, and Place and GiveBack pass over it.
        if (!item)
            return;
        Place(place, {item, &loaded});
        // Only a late item needs this, because the immediate ones are added while Setup is still
        // running.
        if (!isImmediate && canvasView)
            canvasView->RefreshView();
    };
    UITemplateComponent::WhenTemplateAssetLoaded<IComponentHolder *, Brought>({this, onLoaded}, &model, component);
}

void WelcomeSection::AddFromFactory(WelcomeItem &item) {
    entries.emplace_back();
    // The new entry is the last one, so Place has no later items to move.
    Place(entries.size() - 1, {&item, nullptr, true});
}

void WelcomeSection::Place(size_t place, const Entry &entry) {
    // Starts with the new object, which isn't on show yet and so needs no Remove. If B arrives at
    // index 1 while A, C and D are shown, C and D are removed, then B, C and D are each put last
    // in turn, which gives A, B, C, D.
    std::vector<SceneObject *> fromHere{entry.item->ContentRoot()};
    for (size_t i = place + 1; i < entries.size(); ++i) {
        if (entries[i].item)
            Remove(*fromHere.emplace_back(entries[i].item->ContentRoot()));
    }
    entries[place] = entry;
    for (SceneObject *object : fromHere) {
        object->GetTransform()->SetAsLastSibling();
        Show(*object);
    }
}

void WelcomeSection::GiveBack(const Entry &entry) {
    if (!entry.item)
        return;
    SceneObject &object = *entry.item->ContentRoot();
    // The object leaves the carousel before it is pooled, released or destroyed, so that the
    // carousel doesn't keep an item that is gone.
    Remove(object);
    entry.item->Forget();
    // The flag is needed because madeBy is null in two cases: for items of the factory, and for
    // items whose component no longer exists.
    if (entry.isFromFactory)
        welcomeFactory->ReleaseToPool(*entry.item);
    else if (entry.madeBy)
        entry.madeBy->ReleaseInstance(&object);
    else
        // The item's event has ended meanwhile.
        Destroy(&object);
}

// --- The list of tiles ---

void WelcomeEventSection::Setup() {
    WelcomeSection::Setup();
    // A copy, since the service may change its own list while the tiles are being made.
    const std::vector<Ref<IComponentHolder>> events = Service().CurrentEvents();
    for (const Ref<IComponentHolder> &model : events) {
        if (!model)
            continue;
        // A model with its own component never falls back to the factory: if ShouldShow says no,
        // it gets no tile at all.
        if (auto *component = model->GetComponent<WelcomeEventComponent>()) {
            if (component->ShouldShow(*model))
                AddFrom(*component, *model);
        } else if (AbstractModelWelcomeItem *item = Factory().Create(model.Get()))
            AddFromFactory(*item);
    }
    // Back to the top, as the popup is used again and would otherwise open where the player had
    // left the list.
    if (scrollRect)
        scrollRect->SetNormalizedPosition(RectTransform::Axis::Vertical, 1);
}

WelcomeItem *WelcomeEventSection::MakeFrom(UITemplateComponent &component, IComponentHolder &model) {
    auto *item = component.GetComponentFromTemplateInstance<AbstractModelWelcomeItem>(Container());
    if (item)
        item->Setup(model);
    return item;
}

// --- The banners ---

void WelcomeFeaturedSection::Setup() {
    WelcomeSection::Setup();
    const std::vector<Ref<WelcomeFeaturedLayout>> plan = Service().CurrentFeaturedLayouts();
    const std::vector<Ref<WelcomeFeaturedGameTipItemLayout>> tips = Service().CurrentGameTipLayouts();
    const std::vector<Ref<IComponentHolder>> events = Service().CurrentEvents();
    const int32_t maxBanners = Service().MaxFeaturedBanners();

    int32_t count = 0;
    // These indices go on from one group to the next: an event or tip that one group has tried isn't offered to a later
    // one, even if it gave no banner.
    size_t nextEvent = 0, nextTip = 0;
    for (const Ref<WelcomeFeaturedLayout> &layout : plan) {
        // Checked only between layouts: with a maximum of 8 and 7 banners so far, a group of 3 can
        // still bring the count to 10.
        if (count >= maxBanners)
            break;
        if (const auto item = dynamic_cast<WelcomeFeaturedItemLayout *>(layout.Get()))
            count += AddBanner(item);
        else if (const auto eventGroup = dynamic_cast<WelcomeFeaturedEventLayoutGroup *>(layout.Get())) {
            // Only events that give a banner use up the group's number. With maxLayouts 2 and a
            // first event that isn't due, the group takes the second and third, and the next group
            // begins with the fourth.
            for (int32_t added = 0; added < eventGroup->maxLayouts && nextEvent < events.size();) {
                const Ref<IComponentHolder> &model = events[nextEvent++];
                const bool isAdded = model && AddEvent(*model);
                added += isAdded;
                count += isAdded;
            }
        } else if (const auto tipGroup = dynamic_cast<WelcomeFeaturedGameTipLayoutGroup *>(layout.Get())) {
            for (int32_t added = 0; added < tipGroup->maxLayouts && nextTip < tips.size();) {
                const bool isAdded = AddBanner(tips[nextTip++].Get());
                added += isAdded;
                count += isAdded;
            }
        }
    }
}

bool WelcomeFeaturedSection::AddBanner(WelcomeFeaturedItemLayout *layout, IComponentHolder *model) {
    WelcomeFeaturedItem *item = Factory().Create(layout, model);
    if (item)
        AddFromFactory(*item);
    // Callers count banners by this result, so a layout for which the factory makes nothing takes
    // up no room.
    return item != nullptr;
}

// Returns whether the event has a banner. The banner's template may still be loading.
bool WelcomeFeaturedSection::AddEvent(IComponentHolder &model) {
    // The event's own component decides alone; if it declines, the layouts below aren't tried.
    if (auto *component = model.GetComponent<WelcomeFeaturedComponent>()) {
        const bool isShown = component->ShouldShow(model);
        if (isShown)
            AddFrom(*component, model);
        // The banner counts before its template has arrived, and stays counted even if AddFrom
        // drops it later.
        return isShown;
    }
    // A banner for this event alone is preferred to the one for its class.
    const auto *const asset = dynamic_cast<const DataAsset *>(&model);
    WelcomeFeaturedEventItemLayout *layout = asset ? Service().GetFeaturedEventItemLayout(asset->Name()) : nullptr;
    if (!layout)
        layout = Service().GetFeaturedEventItemLayout(Type::OfObject(model).Name());
    // Layout banners have no component to ask, so whether the event is on show is checked here,
    // before anything is created.
    return layout && UITemplateComponent::IsOnShow(model) && AddBanner(layout, &model);
}

WelcomeItem *WelcomeFeaturedSection::MakeFrom(UITemplateComponent &component, IComponentHolder &model) {
    auto *item = component.GetComponentFromTemplateInstance<WelcomeFeaturedItem>(Container());
    // The cast holds because this section calls AddFrom only with a WelcomeFeaturedComponent.
    if (item)
        static_cast<WelcomeFeaturedComponent &>(component).Setup(*item, &model);
    return item;
}

void WelcomeFeaturedSection::Show(SceneObject &object) {
    // Without a carousel, the sibling order set by Place is all that arranges the banners.
    if (carousel)
        carousel->AddItem(object, true);
}

// Place also calls this for banners that stay, to add them again behind a late one.
void WelcomeFeaturedSection::Remove(SceneObject &object) {
    if (carousel)
        carousel->RemoveItem(object);
}

void WelcomeCanvasView::Describe(TypeDescription<WelcomeCanvasView> type) { type.Base<CanvasView>(); }
void WelcomeSection::Describe(TypeDescription<WelcomeSection> type) {
    type.Base<CanvasComponentContainer>().Fields<&WelcomeSection::contentContainer>();
}
void WelcomeEventSection::Describe(TypeDescription<WelcomeEventSection> type) {
    type.Base<WelcomeSection>().Fields<&WelcomeEventSection::scrollRect>();
}
void WelcomeFeaturedSection::Describe(TypeDescription<WelcomeFeaturedSection> type) {
    type.Base<WelcomeSection>().Fields<&WelcomeFeaturedSection::carousel>();
}
// WelcomeSection isn't registered, as it is abstract; only the classes that implement MakeFrom
// are.
DESCRIBED_TYPE(WelcomeCanvasView, "Tarrowby.WelcomeCanvasView")
DESCRIBED_TYPE(WelcomeEventSection, "Tarrowby.WelcomeEventSection")
DESCRIBED_TYPE(WelcomeFeaturedSection, "Tarrowby.WelcomeFeaturedSection")

}
