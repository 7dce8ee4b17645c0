/*
 * Feeds numbered items to whichever kind of list sits on the same object, and runs a short event
 * for a timer. DemoListFiller makes the items and hands them to the list, whose views are
 * DemoListRow, DemoLineItem or DemoDynamicItem, depending on the base class that the list works
 * with. Each view lets its base class take the item and then calls DemoItemFace::Show to draw it.
 * DemoCountdown stands apart from these and is both the event and the source of its time.
 */
#include "Game/EventKit/Popups/SharedEventPopup.h"
#include "Game/UI/Lists/ListView.h"
#include "Game/UI/Lists/ScrollViewController.h"
#include "Game/UI/Lists/SingleAxisScrollController.h"

#include "Engine/UI/Lists/DynamicScrollController.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

// Made-up items for each kind of list, and a made-up event for a timer.
namespace Tarrowby {

namespace {

constexpr ScrollObjectTypeEnum demoItemType = ScrollObjectTypeEnum::ProfileFriend;

struct NumberedItem final : ScrollObjectData {
    explicit NumberedItem(int number) : ScrollObjectData(demoItemType), number(number) {}
    int number;
};

// A template because the lists name their items by two types, ListItem and Norvex::ScrollItem.
// Numbers run from 1 to the count, and a count of 0 gives an empty list.
template <typename Item>
std::vector<Item> NumberedItems(int count) {
    std::vector<Item> items;
    for (int number = 1; number <= count; ++number)
        items.push_back(std::make_shared<NumberedItem>(number));
    return items;
}

}

// Shows an item's number, and a picture that depends on it. The view that the list needs is another component of the
// same object.
class DemoItemFace final : public Component {
public:
    // Casts without a check, so the item must be a NumberedItem. The view's object needs a
    // DemoItemFace with at least one picture, and with players if it has a player label. With 5
    // pictures, item 4 shows the one at index 4 and item 5 the one at index 0.
    static void Show(const Component &view, const Norvex::IDynamicScrollData &item) {
        const DemoItemFace &face = *view.GetComponent<DemoItemFace>();
        const int number = static_cast<const NumberedItem &>(item).number;
        face.number->SetText(ToText(number));
        face.image->SetSprite(face.pictures[size_t(number) % face.pictures.size()].Get());
        if (face.player)
            face.player->SetText(face.players[size_t(number) % face.players.size()]);
        // Falls by 9 from item to item: number 1 has 98,991 and number 100 has 98,100.
        if (face.score)
            face.score->SetText(Format("{0:N0}", 99'000 - 9 * number));
    }

    static void Describe(TypeDescription<DemoItemFace> type) {
        type.Base<Component>()
            .Fields<&DemoItemFace::number, &DemoItemFace::image, &DemoItemFace::pictures, &DemoItemFace::player,
                    &DemoItemFace::players, &DemoItemFace::score>();
    }

private:
    Ref<Label> number;
    Ref<Image> image;
    std::vector<Ref<Sprite>> pictures;
    Ref<Label> player;
    std::vector<std::string> players;
    Ref<Label> score;
};

class DemoListRow final : public ScrollObjectV2 {
public:
    // The base class goes first, so the face has the last word on what is shown. The other two
    // views do the same.
    void SetupWithData(const ListItem &item, int index, bool asDummy) override {
        ScrollObjectV2::SetupWithData(item, index, asDummy);
        DemoItemFace::Show(*this, *item);
    }
    static void Describe(TypeDescription<DemoListRow> type) { type.Base<ScrollObjectV2>(); }
};

class DemoLineItem final : public ScrollObject {
public:
    void SetObjectData(const ListItem &item) override {
        ScrollObject::SetObjectData(item);
        DemoItemFace::Show(*this, *item);
    }
    static void Describe(TypeDescription<DemoLineItem> type) { type.Base<ScrollObject>(); }
};

class DemoDynamicItem final : public Norvex::AbstractSingleAxisScrollObject {
public:
    void UpdateDynamicScrollObject(const Norvex::ScrollItem &item, int index) override {
        AbstractSingleAxisScrollObject::UpdateDynamicScrollObject(item, index);
        DemoItemFace::Show(*this, *item);
    }
    static void Describe(TypeDescription<DemoDynamicItem> type) { type.Base<AbstractSingleAxisScrollObject>(); }
};

// Fills the list on the same object, of whatever kind it is. Does so again whenever the object's size has changed.
class DemoListFiller final : public RectComponent {
public:
    // Takes the first kind of list that it finds, in this order. The items are made anew from 1 to
    // the count, so a refill brings back an item that Remove has taken away.
    void Fill() {
        if (const auto list = GetComponent<ListView>()) {
            list->Show(NumberedItems<ListItem>(count));
        } else if (const auto dynamic = GetComponent<Norvex::DynamicScrollController>()) {
            dynamic->Initialize();
            dynamic->SetData(0, NumberedItems<Norvex::ScrollItem>(count));
            dynamic->BuildContainers(0, count / 2);
        } else if (const auto edited = GetComponent<SingleAxisScrollController>()) {
            edited->Initialize();
            edited->SetData(0, NumberedItems<Norvex::ScrollItem>(count));
            edited->BuildContainers(0, 0);
        } else if (const auto line = GetComponent<ScrollViewController>()) {
            // Pairs the type of the items with the object that shows them. It has to be the type
            // that NumberedItem gives to its base class.
            line->SetupContainerAt(0, {{demoItemType, lineItem}}, NumberedItems<ListItem>(count));
            line->SetNormalizedScrollPos({0, 1});
        }
    }
    // Needs a ListView on the object, just as Add and Remove need a SingleAxisScrollController.
    void Empty() { GetComponent<ListView>()->Show({}); }
    // Adds an item at the second position.
    void Add() { GetComponent<SingleAxisScrollController>()->AddContainerDataAt(0, 1, NewItem()); }
    void Remove() { GetComponent<SingleAxisScrollController>()->DeleteContainerDataAt(0, 1); }

    static void Describe(TypeDescription<DemoListFiller> type) {
        type.Base<RectComponent>()
            .Fields<&DemoListFiller::count, &DemoListFiller::lineItem>()
            .Methods<&DemoListFiller::Fill, &DemoListFiller::Empty, &DemoListFiller::Add, &DemoListFiller::Remove>();
    }

private:
    void OnStart() override {
        if (const auto list = GetComponent<ListView>())
            list->RetryClicked.Add(Delegate(this, &DemoListFiller::Fill));
    }
    void OnUpdate() override {
        // Stores the new size and compares the former one with it, so the list is filled once for
        // each change and not in every frame. The first fill comes from here too, when the size
        // first differs from the initial value.
        if (std::exchange(filledSize, GetRectTransform()->Size()) != GetRectTransform()->Size())
            Fill();
    }
    // Raises the count first: after 20 items the new one is number 21, and a later Fill makes 21
    // items.
    ListItem NewItem() { return std::make_shared<NumberedItem>(++count); }

    int count = 0;
    Ref<SceneObject> lineItem;

    Vector2 filledSize;
};

// An event of a few seconds for the timer on the same object.
class DemoCountdown final : public Component, public Norvex::IEventModel, public Norvex::ILowTimeProvider {
public:
    std::string Id() const override { return Name(); }
    bool IsActive() const override { return TimeLeft() > 0; }
    // In milliseconds, while the end is in seconds: with an end of 15, the time 12.5 gives 2500.
    // Past the end it turns negative, and the event is no longer active.
    int64_t TimeLeft() const override { return int64_t((end - FrameTime::SinceStart()) * 1000); }
    bool IsOnLowTime() const override { return ILowTimeProvider::IsOnLowTime(TimeLeft(), seconds * 1000); }
    const std::vector<Owned<DataAsset>> &Components() const override { return components; }

    static void Describe(TypeDescription<DemoCountdown> type) {
        type.Base<Component>().Fields<&DemoCountdown::seconds>();
    }

private:
    void OnStart() override {
        // Set before the timer is bound, because with an end of 0 the event would already count as
        // over.
        end = FrameTime::SinceStart() + float(seconds);
        const auto timer = Component::GetComponent<EventTimeLeft>();
        timer->Setup(this);
        timer->Bind();
    }

    int32_t seconds = 0;

    float end = 0;
    std::vector<Owned<DataAsset>> components;
};

DESCRIBED_TYPE(DemoItemFace, "Tarrowby.DemoItemFace")
DESCRIBED_TYPE(DemoListRow, "Tarrowby.DemoListRow")
DESCRIBED_TYPE(DemoLineItem, "Tarrowby.DemoLineItem")
DESCRIBED_TYPE(DemoDynamicItem, "Tarrowby.DemoDynamicItem")
DESCRIBED_TYPE(DemoListFiller, "Tarrowby.DemoListFiller")
DESCRIBED_TYPE(DemoCountdown, "Tarrowby.DemoCountdown")

}
