/*
 * Puts fixed sample data into the popups, meter and track list that events share. Two components
 * open popups through the popup service when their described methods are called, and two others
 * fill their widgets once, on start. They don't call each other; what they work on comes from the
 * fields listed in Describe.
 */
#include "Application/Demo/SampleEvent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Game/EventKit/Popups/CollectionProgressPopup.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/Popups/RewardTrackerItemScrollObject.h"
#include "Game/EventKit/Popups/RewardTrackerPopup.h"
#include "Game/UI/Lists/ListView.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// Shows the popups that events share, for a made-up event.
class EventPopupsDemo final : public Component {
public:
    void OpenRewardTracker() {
        const auto config = std::make_shared<RewardTrackerPopupConfig>();
        config->title = Services::Translation()->Translate("event_demo_title");
        config->rewards = {{{"Coins", 50}},
                           {{"SpoonBooster", 1}},
                           {{"Coins", 100}, {"SpoonBooster", 2}},
                           {{"Coins", 100}, {"SpoonBooster", 2}, {"UnlimitedLives", 30}, {"OvenMittBooster", 1}},
                           {{"UnlimitedLives", 60}},
                           {{"Coins", 250}},
                           {{"Coins", 500}, {"UnlimitedLives", 120}}};
        // Index 2 is the third entry, 100 coins with two spoon boosters. SampleTrack marks the
        // same rewards as its current tier.
        config->currentRewardIndex = 2;
        Services::Popup()->DisplayImmediate(config);
    }

    static void Describe(TypeDescription<EventPopupsDemo> type) {
        using Self = EventPopupsDemo;
        type.Base<Component>().Fields<&Self::event>().Methods<&Self::OpenRewardTracker>();
    }

private:
    // Runs on creation, ahead of any press of a button that opens a popup for the event.
    void OnCreated() override { SampleEvent::BindAll({event}); }

    Ref<SampleEvent> event;
};

// Opens a popup, for a button of the demo.
class SampleEventPopupOpener final : public Component {
public:
    void Open() {
        // The config is taken from a copy of the asset, because the lines below write to it and
        // those changes are meant for this one opening.
        const std::shared_ptr<PopupConfig> config = CopyOf(*popup)->Config();
        // The cast gives null for a config that isn't about an event; such a popup opens without
        // an ID.
        if (const auto ofEvent = std::dynamic_pointer_cast<EventPopupConfig>(config))
            ofEvent->ID = event->Id();
        config->usePooling = false;
        Services::Popup()->DisplayImmediate(config);
    }

    static void Describe(TypeDescription<SampleEventPopupOpener> type) {
        using Self = SampleEventPopupOpener;
        type.Base<Component>().Fields<&Self::popup, &Self::event>().Methods<&Self::Open>();
    }

private:
    Ref<ScriptablePopupConfig<>> popup;
    Ref<SampleEvent> event;
};

// Fills a meter, as the popup of a collection does.
class SampleMilestones final : public Component {
public:
    static void Describe(TypeDescription<SampleMilestones> type) {
        type.Base<Component>().Fields<&SampleMilestones::item, &SampleMilestones::pointer>();
    }

private:
    // Uses the item from the scene as a template for four milestones. Their offsets are 0.25, 0.5,
    // 0.75 and 1 and their goals 25, 50, 75 and 100, so goal and offset tell the same place on the
    // meter.
    void OnStart() override {
        constexpr int count = 4;
        for (int i = 1; i <= count; ++i) {
            CollectionProgressMeterItem &milestone = *Instantiate(item, item->GetTransform()->Parent());
            milestone.GetTransform()->SetPosition(item->GetTransform()->Position());
            // False for the last milestone alone, the one at the meter's end.
            milestone.Show(i < count);
            // Without the cast this would be an integer division, and the first three milestones
            // would all sit at 0.
            milestone.Offset(float(i) / count);
            // The first two goals, 25 and 50, are flagged because the amount of 62 set below has
            // passed them. Change the amount and this bound together.
            milestone.ShowGoal(i * 25, i <= 2);
            const char *icons[] = {"pictures/ui/coin", "pictures/ui/booster-spoon", "pictures/ui/heart",
                                   "pictures/kit/chest-royal"};
            // The loop counts from 1, hence the shift. The list of icons needs an entry for each
            // milestone.
            milestone.ShowIcon(ContentLoader::Current().Load<Sprite>(icons[i - 1]).Get());
        }
        // The template is hidden only after the copying, since a copy of an inactive object would
        // be inactive too.
        item->Host()->SetActive(false);
        // Bar, pointer and number have to agree: 62 of the last goal, 100, is 0.62.
        pointer->SetProgressBar(0.62f);
        pointer->Offset(0.62f);
        pointer->SetAmount(62);
    }

    Ref<CollectionProgressMeterItem> item;
    Ref<PopupQuestPointer> pointer;
};

// Fills a list with the tiers of a track.
class SampleTrack final : public Component {
public:
    static void Describe(TypeDescription<SampleTrack> type) {
        type.Base<Component>().Fields<&SampleTrack::list, &SampleTrack::tooltip>();
    }

private:
    void OnStart() override {
        using enum RewardTrackerItemState;
        const RewardModels rewards[] = {
            {{"Coins", 50}},
            {{"SpoonBooster", 1}},
            {{"Coins", 100}, {"SpoonBooster", 2}},
            {{"Coins", 100}, {"SpoonBooster", 2}, {"UnlimitedLives", 30}, {"OvenMittBooster", 1}},
            {{"Coins", 500}, {"UnlimitedLives", 120}}};
        // Runs parallel to the rewards: the state at an index belongs to the rewards at that
        // index. Both lists must hold as many entries as the loop below has turns.
        const RewardTrackerItemState states[] = {Earned, Earned, Current, Unearned, Unearned};
        std::vector<ListItem> items;
        // Each tier gets its number counted from 1, a flag that is true just for the last one, and
        // its index counted from 0. To add a tier, extend both arrays, the 5 and the 4.
        for (int i = 0; i < 5; ++i)
            items.push_back(std::make_shared<RewardTrackerItemScrollObjectData>(
                ScrollObjectTypeEnum::RewardTrackItem, rewards[i], i + 1, 0, states[i], i == 4,
                Delegate(this, &SampleTrack::ShowTooltip), i));
        list->Show(items);
    }
    // The items of the list call this with their own rewards and rectangle. One tooltip serves
    // them all, so it is filled anew before it is shown at the target.
    void ShowTooltip(const RewardModels &rewards, RectTransform *target) {
        tooltip->UpdateViewData(rewards, target, RewardHolderView::RewardTextFormat::RewardFormatter, 0);
        tooltip->ShowInWorldSpace(target->Position(), true, true);
    }

    Ref<ListView> list;
    Ref<GenericRewardTooltip> tooltip;
};

// A popup with two layouts.
class SampleRotatingEventPopup final : public BaseAutoRotatingEventPopup<EventPopupConfig> {
public:
    // The described base is AutoRotatingPopup, not the template from which the class derives
    // directly. The class adds nothing else of its own.
    static void Describe(TypeDescription<SampleRotatingEventPopup> type) { type.Base<AutoRotatingPopup>(); }
};

}

// The classes sit in an unnamed namespace, so other source files can't refer to them in C++; here
// they get names as text.
DESCRIBED_TYPE(EventPopupsDemo, "Tarrowby.EventPopupsDemo")
DESCRIBED_TYPE(SampleEventPopupOpener, "Tarrowby.SampleEventPopupOpener")
DESCRIBED_TYPE(SampleTrack, "Tarrowby.SampleTrack")
DESCRIBED_TYPE(SampleMilestones, "Tarrowby.SampleMilestones")
DESCRIBED_TYPE(SampleRotatingEventPopup, "Tarrowby.SampleRotatingEventPopup")

}
