#include "Application/Tours/Finger.h"
#include "Application/Tours/Sight.h"
#include "Application/Tours/Tour.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Conversion.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/EventKit/Popups/SharedEventPopup.h"
#include "Game/Map/Badges/AbstractBadge.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/BackButton.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

namespace {

// The time after which a new object has reached its final size.
constexpr TimeSpan timeToSettle = TimeSpan::FromTicks(TimeSpan::TicksPerSecond * 35 / 100);

// Sizes between an upright and a wide window.
constexpr Vector2Int squarishWindows[] = {{1024, 768}, {900, 900}};

// Throws if faults remain after several looks. An object that is being animated, such as a price that is struck out,
// may be too small for a moment.
void RequireSoundLayout(Tour &tour, const std::function<Objection()> &findFaults) {
    Objection faults = findFaults();
    for (int turn = 0; turn < 4 && !faults.empty(); ++turn) {
        tour.Wait(timeToSettle);
        faults = findFaults();
    }
    if (!faults.empty())
        throw TourFailure(Format("At {0}x{1}: {2}", Screen::Width(), Screen::Height(), faults));
}

void CheckLayoutOf(Tour &tour, const TourArguments &with) {
    if (Sight::FindShown(with[0]).empty())
        throw TourFailure(Sight::WhyNotShown(with[0]));
    // Finds the objects anew for each size of the window, since some exist in one orientation only.
    const auto check = [&] {
        RequireSoundLayout(tour, [&] {
            Objection faults;
            for (const SceneObject *object : Sight::FindShown(with[0]))
                faults += Sight::FindLayoutFaults(*object, tour.Memory("typed"));
            return faults;
        });
    };
    check();
    const Vector2Int usual = tour.WindowSize();
    for (const Vector2Int &size : squarishWindows) {
        tour.Resize(size);
        tour.Wait(timeToSettle);
        check();
    }
    tour.Resize(usual);
    tour.Wait(timeToSettle);
}

// Reads popups/ID.json beside the tours, a sample of what the popup shows; empty if there is no such file.
Dictionary PopupSample(int32_t id) {
    const std::filesystem::path file = TourScript::Folder() / "popups" / Format("{0}.json", id);
    return exists(file) ? TourArguments({ReadFile(file)}).Json(0).AsDictionary() : Dictionary();
}

// Returns the folder of the live event whose id has to be found for the popup. Empty if the popup belongs to no event,
// or its PopupSample already gives the "ID".
std::filesystem::path EventFolderOf(const Norvex::PopupDefinition &popup) {
    const std::filesystem::path folder = std::filesystem::path(popup.Identifier()).parent_path().parent_path();
    const bool isOfEvent = folder.parent_path() == "events" && folder != "events/shared";
    return isOfEvent && !PopupSample(popup.Type()).Has("ID") ? folder : "";
}

// Returns the live event that the popup belongs to, or null. If its folder has several, takes the one that PopupSample
// names, or else the last, since a main event comes after its subquests.
const Norvex::IEventModel *EventOf(const Norvex::PopupDefinition &popup) {
    const std::filesystem::path folder = EventFolderOf(popup);
    if (folder.empty())
        return nullptr;
    const Dictionary sample = PopupSample(popup.Type());
    const Value *name = sample.Find("event");
    const Norvex::IEventModel *found = nullptr;
    for (const Norvex::IEventModel *event : Norvex::ServiceRef<Norvex::IEventModelManager>()->AllEvents()) {
        const auto *model = dynamic_cast<const DataAsset *>(event);
        if (model && (name ? model->Name() == name->AsText()
                           : ContentLoader::Current().HasAsset((folder / model->Name()).string())))
            found = event;
    }
    return found;
}

// Creates an empty configuration of a class made for this popup. If there is none, an event's popup gets a
// SharedEventPopupConfig, and any other a PopupConfig.
std::shared_ptr<Norvex::PopupConfig> BlankPopupConfig(int32_t id, bool isOfEvent) {
    for (const Type *type : Type::AllDerivedFrom(Type::Of<Norvex::PopupConfig>())) {
        if (!type->CanCreate() || (!type->Constructors().empty() && !type->Constructors().front().parameters.empty()))
            continue;
        if (auto config = type->Create<Norvex::PopupConfig>(); config->type == id)
            return config;
    }
    return isOfEvent ? std::make_shared<SharedEventPopupConfig>() : std::make_shared<Norvex::PopupConfig>();
}

// Sets the rewards from a table such as {"Coins": 50, "SpoonBooster": 2}.
void SetSampleRewards(Norvex::UnifiedRewardPopupConfig &config, const Value &amounts) {
    Norvex::UnifiedRewardPopupConfig::RewardList rewards;
    for (const auto &[key, amount] : amounts.AsDictionary()) {
        const auto reward = std::make_shared<Norvex::RewardModel>(std::string(key), Convert<int32_t>(amount));
        rewards.push_back(std::make_shared<Norvex::RewardFlowData>(reward, nullptr));
    }
    config.SetRewards(std::move(rewards));
}

// Sets a field of the object. If the field holds a record, the members of the value are set one by one. {"asset":
// "pets/Fox"} refers to that asset.
bool SetSampleField(Instance object, std::string_view name, const Value &value) {
    if (const Value *asset = value.IsDictionary() ? value.AsDictionary().Find("asset") : nullptr)
        return object.Set(name, ToValue(ContentLoader::Current().Load<DataAsset>(asset->AsText()).Get()));
    const Place place = object.Find(name);
    const Instance record = place && value.IsDictionary() ? place.Object() : Instance();
    if (!record)
        return object.Set(name, value);
    for (const auto &[field, content] : value.AsDictionary())
        if (!SetSampleField(record, field, content))
            return false;
    return true;
}

// Makes a configuration with the "class" and the fields of the popup's sample. An event's popup gets the event.
std::shared_ptr<Norvex::PopupConfig> SamplePopupConfig(int32_t id) {
    const Dictionary sample = PopupSample(id);
    const Norvex::PopupDefinition *definition = Norvex::ServiceRef<Norvex::PopupFactory>()->FindDefinition(id);
    const Norvex::IEventModel *event = definition ? EventOf(*definition) : nullptr;
    const Value *name = sample.Find("class");
    const auto config = name ? Require(Type::Find(name->AsText()), name->AsText()).Create<Norvex::PopupConfig>()
                             : BlankPopupConfig(id, event);
    config->type = id;
    if (auto *ofEvent = dynamic_cast<EventPopupConfig *>(config.get()); ofEvent && event)
        ofEvent->ID = event->Id();
    for (const auto &[field, value] : sample) {
        if (field == "rewards")
            SetSampleRewards(dynamic_cast<Norvex::UnifiedRewardPopupConfig &>(*config), value);
        else if (field != "class" && field != "event" && field != "waitsFor" && field != "isAnswered" &&
                 !SetSampleField(Instance::Of(*config), field, value))
            throw TourFailure(Format("popups/{0}.json: there is no field {1}", id, field));
    }
    return config;
}

Ref<Norvex::AbstractPopup> OpenSamplePopup(Tour &tour, int32_t id) {
    const auto popups = Norvex::Services::Popup();
    if (!popups->DisplayImmediate(SamplePopupConfig(id)))
        throw TourFailure(
            Format("The popup {0} doesn't open; popups/{0}.json can give it the configuration that it needs", id));
    tour.WaitUntil([&] { return Unless(popups->GetPopupOfType(id), Format("The popup {0} has not opened", id)); });
    tour.Wait(timeToSettle);
    return popups->GetPopupOfType(id);
}

// --- The key for going back ---

bool IsOpen(const Ref<Norvex::AbstractPopup> &popup) { return popup && popup->IsOpen() && !popup->Hiding(); }

// Whether the popup has a cross that nothing covers. A question that covers it has to be answered first.
bool HasFreeCross(const Ref<Norvex::AbstractPopup> &popup) {
    return IsOpen(popup) &&
           std::ranges::any_of(popup->GetComponentsInChildren<CloseCross>(),
                               [](const CloseCross *cross) { return Sight::AimAt(*cross->Host()).obstacle.empty(); });
}

void PressBackKey(Tour &tour) {
    for (const bool isDown : {true, false}) {
        Input::PostKey(KeyCode::Escape, isDown);
        tour.Frame();
    }
    tour.Wait(timeToSettle);
}

// Whether the popup shows rewards. With the back key, such a popup goes on to the next reward first, even if it has a
// cross.
bool ShowsRewards(const Norvex::AbstractPopup &popup) {
    return dynamic_cast<const Norvex::UnifiedRewardPopupConfig *>(popup.Config().get());
}

// Throws if the popup has a cross, but the back key doesn't close it. Some popups need several presses, since they ask
// first or go back by one screen.
void RequireWayBackByCross(Tour &tour, const Ref<Norvex::AbstractPopup> &popup) {
    for (int press = 0; press < 3 && HasFreeCross(popup); ++press)
        PressBackKey(tour);
    if (HasFreeCross(popup))
        throw TourFailure(popup->Name() + " has a cross, but the key for going back doesn't close it");
}

// Throws if the back key doesn't close a popup without a cross, or closes it before all of its rewards were shown.
void RequireWayOn(Tour &tour, const Ref<Norvex::AbstractPopup> &popup) {
    std::vector<std::string> wanted;
    if (const auto *rewards = dynamic_cast<const Norvex::UnifiedRewardPopupConfig *>(popup->Config().get()))
        for (const auto &entry : rewards->Rewards())
            wanted.push_back(ToText(entry->Reward->Quantity));
    for (int press = 0; press < 20 && IsOpen(popup); ++press) {
        for (const std::string &text : Sight::TextsOf(*popup->Host()))
            std::erase_if(wanted, [&](const std::string &amount) { return Contains(text, amount); });
        PressBackKey(tour);
    }
    if (IsOpen(popup))
        throw TourFailure(popup->Name() + " doesn't close by the key for going back. If it has to be answered, "
                                          "its sample says \"isAnswered\": true");
    if (!wanted.empty())
        throw TourFailure(Format("The key for going back closes it before {0} was shown", Join(", ", wanted)));
}

Objection WhyNothingTakesATap() {
    const auto buttons = Stage::Current().FindComponents<Button>();
    return Unless(std::ranges::any_of(
                      buttons, [](const Button *button) { return Sight::AimAt(*button->Host()).obstacle.empty(); }),
                  "Nothing takes a tap any more");
}

// Throws if the back key doesn't close the popup, or closes it though it has to be answered. Some popups play an
// animation before they can be closed.
void RequireWayBack(Tour &tour, const Ref<Norvex::AbstractPopup> &popup, bool mustBeAnswered) {
    const bool hasCross = popup && popup->GetComponentInChildren<CloseCross>() && !ShowsRewards(*popup);
    for (int turn = 0; turn < 10 && popup && hasCross && !HasFreeCross(popup); ++turn)
        tour.Wait(timeToSettle);
    if (mustBeAnswered) {
        PressBackKey(tour);
        if (!IsOpen(popup))
            throw TourFailure("The key for going back closes it, though it has to be answered");
    } else if (hasCross) {
        RequireWayBackByCross(tour, popup);
    } else if (popup) {
        RequireWayOn(tour, popup);
    }
}

// Goes on until no popup has opened for three frames, since a popup that closes may open another.
void CloseAllPopups(Tour &tour) {
    for (int quietFrames = 0; quietFrames < 3; ++quietFrames) {
        if (Norvex::AbstractPopup *popup = Norvex::Services::Popup()->CurrentPopup()) {
            popup->ForceClose();
            quietFrames = 0;
        }
        tour.Frame();
    }
}

void CheckPopup(Tour &tour, int32_t id) {
    const Vector2Int upright = tour.WindowSize();
    const Ref<Norvex::AbstractPopup> popup = OpenSamplePopup(tour, id);
    for (const Vector2Int &size : {squarishWindows[0], squarishWindows[1], Vector2Int(upright.y, upright.x), upright}) {
        tour.Resize(size);
        tour.Wait(timeToSettle);
        tour.TakePicture(Format("{0}-{1}x{2}", id, size.x, size.y));
        RequireSoundLayout(
            tour, [&] { return Sight::FindLayoutFaults(*Require(popup.Get(), "popup").Host(), tour.Memory("typed")); });
    }
    RequireWayBack(tour, popup, PopupSample(id).Has("isAnswered"));
    CloseAllPopups(tour);
    tour.WaitUntil(WhyNothingTakesATap);
    tour.Memory("popups").Set(ToText(id), true);
}

// Checks all wanted popups, and reports their faults together.
void CheckPopups(Tour &tour, const std::function<bool(const Norvex::PopupDefinition &)> &isWanted) {
    CloseAllPopups(tour);
    const Vector2Int usual = tour.WindowSize();
    std::vector<std::string> faults;
    for (const Ref<Norvex::PopupDefinition> &definition : Norvex::ServiceRef<Norvex::PopupFactory>()->Definitions()) {
        const int32_t id = definition->Type();
        if (!isWanted(*definition) || PopupSample(id).Find("waitsFor"))
            continue;
        try {
            CheckPopup(tour, id);
        } catch (const TourFailure &fault) {
            faults.push_back(Format("The popup {0}: {1}", id, fault.Message()));
            tour.Resize(usual);
        }
        CloseAllPopups(tour);
    }
    if (!faults.empty())
        throw TourFailure(Join("\n", faults));
}

void CheckPopupsOfEvents(Tour &tour, const TourArguments &) {
    CheckPopups(tour, [&](const Norvex::PopupDefinition &popup) {
        return !tour.Memory("popups").Has(ToText(popup.Type())) && EventOf(popup);
    });
}

// --- Badges ---

// Returns the badge of an event that isn't in `tapped`; null if there is none.
AbstractModelBadge *NextBadge(const std::set<std::string> &tapped) {
    for (const SceneObject *column : Sight::FindShown("Badges"))
        for (AbstractModelBadge *badge : column->GetComponentsInChildren<AbstractModelBadge>())
            if (const auto *event = dynamic_cast<const Norvex::IEventModel *>(badge->Model());
                event && !tapped.contains(event->Id()))
                return badge;
    return nullptr;
}

Sight::Aim AimAtBadge(const Ref<AbstractModelBadge> &badge) {
    const auto *const button = badge ? badge->GetComponentInChildren<Button>() : nullptr;
    return button ? Sight::AimAt(*button->Host()) : Sight::Aim{{}, "There is no badge to tap"};
}

// Scrolls the badge's column until the badge can be tapped. The column glides on for a while.
void BringIntoSight(Tour &tour, const Ref<AbstractModelBadge> &badge) {
    for (int looks = 0, free = 0; looks < 40 && free < 2; ++looks) {
        const Sight::Aim aim = AimAtBadge(badge);
        free = aim.obstacle.empty() ? free + 1 : 0;
        if (!aim.point)
            return;
        if (const float middle = float(Screen::Height()) / 2; free == 0) {
            Input::PostPointer({aim.point->x, middle});
            Input::PostScroll({0, aim.point->y > middle ? 1.f : -1.f});
        }
        tour.Wait(timeToSettle);
    }
}

// Called for an event's badge, and then for the popup behind it.
using Look = std::function<void(const std::string &event, const SceneObject &shown)>;

// Taps each badge, which opens a popup or the event's own world.
void OpenEachBadge(Tour &tour, const Look &look) {
    ILevelProgressionManager &worlds = *Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    const int32_t home = worlds.Type();
    std::set<std::string> tapped;
    while (const Ref<AbstractModelBadge> badge = NextBadge(tapped)) {
        const std::string event = dynamic_cast<const Norvex::IEventModel &>(*badge->Model()).Id();
        tapped.insert(event);
        BringIntoSight(tour, badge);
        look(event, *badge->Host());
        Finger finger(tour);
        finger.Tap(finger.Reach([&] { return AimAtBadge(badge); }));
        tour.WaitUntil([&] {
            return Unless(Sight::PopupOnTop() || worlds.Type() != home, "Nothing opens behind the badge of " + event);
        });
        // The popup's parts may slide in one after the other.
        tour.Wait(TimeSpan::FromSeconds(3));
        if (const SceneObject *const popup = Sight::PopupOnTop())
            look(event, *popup);
        // Closes the popups as a player does, since some of them don't clean up otherwise.
        for (int turn = 0; turn < 12 && Norvex::Services::Popup()->Showing(); ++turn)
            Sight::PopupOnTop() ? PressBackKey(tour) : tour.Wait(timeToSettle);
        CloseAllPopups(tour);
        if (worlds.Type() != home)
            worlds.Reset();
        tour.WaitUntil([&] { return Unless(Sight::FlowState() == "Wait for Input", "The map doesn't come back"); });
    }
}

// Whether the word is part of a remaining time, such as "2d 5h" or "00:12", which changes from one look to the next.
bool IsTime(std::string_view word) {
    const size_t digits = word.find_first_not_of("0123456789");
    return digits > 0 && digits < word.size() &&
           (word[digits] == ':' || std::string_view("dhms").find(word[digits]) != std::string_view::npos);
}

std::string WithoutTimes(std::string_view text) {
    std::vector<std::string> words = Split(text, ' ');
    std::erase_if(words, IsTime);
    return Join(" ", words);
}

void NoteBadges(Tour &tour, const TourArguments &with) {
    const Dictionary notes;
    OpenEachBadge(tour, [&notes](const std::string &event, const SceneObject &shown) {
        std::vector<std::string> texts = Sight::TextsOf(shown);
        // Leaves out rewards that fly by, such as "+5", and single letters, since it is chance which letter of a word a
        // level uncovers. Sorts the rest, since some lists have their rows in any order.
        std::erase_if(texts, [](const std::string &text) {
            return text.empty() || text.starts_with('+') || (text.size() == 1 && IsLetter(text[0]));
        });
        std::ranges::sort(texts);
        const Value *const badge = notes.Find(event);
        notes.Set(event, (badge ? std::string(badge->AsText()) + " > " : "") + WithoutTimes(Join(" | ", texts)));
    });
    tour.Memory("noted badges").Set(with.Text(0), notes);
}

Objection AreSameNotes(Tour &tour, const TourArguments &with) {
    const auto noted = [&](size_t place) {
        const Value *const notes = tour.Memory("noted badges").Find(with.Text(place));
        if (!notes)
            throw TourFailure(Format("Nothing has been noted as {0}", with.Text(place)));
        return notes->AsDictionary();
    };
    const Dictionary one = noted(0), other = noted(1);
    const auto noteIn = [](const Dictionary &notes, std::string_view event) {
        const Value *const note = notes.Find(event);
        return note ? std::string(note->AsText()) : "no badge";
    };
    std::set<std::string_view> events;
    for (const Dictionary &notes : {one, other})
        for (const auto &[event, note] : notes)
            events.insert(event);
    std::vector<std::string> differences;
    for (const std::string_view event : events)
        if (const std::string was = noteIn(one, event), is = noteIn(other, event); was != is)
            differences.push_back(Format("{0}: {1}, then {2}", event, was, is));
    return Join("\n", differences);
}

Objection PopupsOfEventsAreChecked(Tour &tour, const TourArguments &) {
    std::vector<std::string> missing;
    for (const Ref<Norvex::PopupDefinition> &popup : Norvex::ServiceRef<Norvex::PopupFactory>()->Definitions()) {
        if (const std::string id = ToText(popup->Type()); !EventFolderOf(*popup).empty() &&
                                                          !tour.Memory("popups").Has(id) &&
                                                          !PopupSample(popup->Type()).Find("waitsFor"))
            missing.push_back(id);
    }
    return Unless(missing.empty(), Format("These have not been checked: {0}", Join(", ", missing)));
}

const TourVocabulary layoutWords(
    "Layouts",
    {{"check the layout of OBJECT",
      "no text overflows, is shortened or under 28 px, no button under 96; in 4:3 and square windows too",
      CheckLayoutOf},
     {"check every popup", "the same for all that belong to no live event; the key for going back leads out of each",
      [](Tour &tour, const TourArguments &) {
          CheckPopups(tour, [](const Norvex::PopupDefinition &popup) { return EventFolderOf(popup).empty(); });
      }},
     {"check the popups of the running events", "the same for those that have not been checked", CheckPopupsOfEvents},
     {"tap the badge of each running event", "and close what opens",
      [](Tour &tour, const TourArguments &) { OpenEachBadge(tour, [](const auto &, const auto &) {}); }},
     {"note the badge of each running event as NAME", "its texts, and those of the first page behind it", NoteBadges},
     {"open the popup NUMBER", "with the configuration in popups/NUMBER.json, or a blank one",
      [](Tour &tour, const TourArguments &with) { OpenSamplePopup(tour, with.Number(0)); }}},
    {{"all popups of events have been checked", "", PopupsOfEventsAreChecked},
     {"the badges are the same in NAME and NAME", "as they were noted, but for the time that is left", AreSameNotes}});

}

}
