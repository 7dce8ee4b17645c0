/*
 * Opens popups, sequences and flows straight from their content files, and limits which popups
 * come to the map by themselves. Sequences and flows get a callback from NoteEnd, which writes to
 * the memory "popup runs"; HasCalledBack reads it there under the same file name. LetOnlyCome
 * works before a start: it reads the map's sequence from the files and hands its choice over as a
 * config step.
 */
#include "Application/Tours/Tour.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/UIFlow.h"
#include "Foundation/Format.h"
#include "Foundation/GatheredLists.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"
#include "Hostside/Device/ContentFolder.h"
#include "Hostside/Scene/ContentLoader.h"

#include <map>
#include <ranges>

namespace Tarrowby {

namespace {

template <typename T>
T &PopupAsset(const TourArguments &with) {
    const Ref<T> asset = ContentLoader::Current().Load<T>(with.Text(0));
    if (!asset)
        throw TourFailure("There is no such asset of this kind");
    return *asset;
}

// The config comes from a copy of the loaded asset, not from the asset itself.
std::shared_ptr<Norvex::PopupConfig> DesignedConfig(const TourArguments &with) {
    return CopyOf(PopupAsset<ScriptablePopupConfig<>>(with))->Config();
}

// Returns a callback that notes under the popup's name that it was called.
Action NoteEnd(Tour &tour, const TourArguments &with) {
    const Dictionary ends = tour.Memory("popup runs");
    // Resets the entry first, so that an earlier run of the same file isn't taken for the end of
    // this one.
    ends.Set(with.Text(0), false);
    // The callback may run long after the step, so it holds its own copy of the name. Its
    // dictionary is the one in the tour's memory.
    return [ends, name = with.Text(0)] { ends.Set(name, true); };
}

// Returns the popups in the map's sequence, and whether each may be repeated at once. They are read from the files,
// since no game runs yet.
std::map<std::string, bool> PopupsOfTheMap() {
    const AssetLoader content(ContentFolder());
    const Dictionary sequence = Json::Parse(content.LoadText("ui/sequences/MapIdle.json").value()).AsDictionary();
    // A problem in the gathered lists stops the tour here, before names are checked against an
    // incomplete sequence.
    GatheredLists().Gather(sequence, content, [](const std::string &file, int, const std::string &problem) {
        throw TourFailure(file + ": " + problem);
    });
    std::map<std::string, bool> popups;
    for (const Value &popup : sequence["popups"].AsList()) {
        const std::string identifier(popup.AsText());
        // An identifier is a file and a name joined by '#', which must be there. For
        // "ui/Offers#Gift", end is 9: the file is "ui/Offers.json", the key in it "#Gift" and the
        // popup's name "Gift".
        const size_t end = identifier.find('#');
        // A file that can't be loaded counts as an empty object.
        const Value list = Json::Parse(content.LoadText(identifier.substr(0, end) + ".json").value_or("{}"));
        const Dictionary data = DictionaryAt(DictionaryAt(list.AsDictionary(), identifier.substr(end)), "data");
        popups[identifier.substr(end + 1)] = Lenient<bool>(data, "repeatable").value_or(false);
    }
    return popups;
}

// Lets only the named popups open on the map by themselves: the map's limit of popups becomes 0, and only these ignore
// it.
void LetOnlyCome(Tour &tour, const TourArguments &with) {
    const std::map<std::string, bool> known = PopupsOfTheMap();
    const Dictionary popups;
    for (const std::string &written : Split(with[0], ',')) {
        const std::string name = Trim(written);
        // A misspelt name fails here, with the known names listed, instead of leaving the map
        // without the popup.
        if (!known.contains(name))
            throw TourFailure(
                Format("No popup {0} comes to the map, only {1}", name, Join(", ", std::views::keys(known))));
        // The count is taken before the popup is added, so "A, B" gives A the priority 0 and B the
        // priority 1. Whether it may be repeated stays as its file has it.
        popups.Set(name, Dictionary{{"enabled", true},
                                    {"ignoresLimit", true},
                                    {"repeatable", known.at(name)},
                                    {"priority", int64_t(popups.Count())}});
    }
    const Dictionary sequence{{"limitPerExecution", true}, {"enforcesLimitCount", true}, {"popups", popups}};
    // The sequence is written as the text of a step and read back, so it takes the same path as a
    // config step in a tour.
    const auto step =
        TourVocabulary::ReadStep("set config popupSequences.MapIdle to " + Json::Stringify(Value(sequence)));
    step.phrase->play(tour, step.arguments);
}

void RunSequence(Tour &tour, const TourArguments &with) {
    // The asset is looked up before NoteEnd runs, so a wrong file name fails without leaving an
    // entry in the memory.
    PopupAsset<ScriptablePopupSequencer>(with).Execute(NoteEnd(tour, with));
}

void BeginFlow(Tour &tour, const TourArguments &with) {
    PopupAsset<Norvex::AbstractUIFlow>(with).Begin(NoteEnd(tour, with), "tour");
}

Objection HasCalledBack(Tour &tour, const TourArguments &with) {
    // No entry means that the file was never run, false that it hasn't called back yet; both give
    // the same objection.
    const Value *hasEnded = tour.Memory("popup runs").Find(with.Text(0));
    return Unless(hasEnded && Convert<bool>(*hasEnded), "It has not called back");
}

const TourVocabulary popupWords(
    "Popups",
    {{"show the popup FILE", "a ScriptablePopupConfig of the content, over what is open",
      [](Tour &, const TourArguments &with) { Norvex::Services::Popup()->DisplayImmediate(DesignedConfig(with)); }},
     {"queue the popup FILE", "the same, as the next one",
      [](Tour &, const TourArguments &with) { Norvex::Services::Popup()->SetNextPopup(DesignedConfig(with)); }},
     {"only NAME comes by itself", "to the map: a popup of its sequence; before a start", LetOnlyCome},
     {"only NAMES come by themselves", "several, in this order", LetOnlyCome},
     {"play the sequence FILE", "", RunSequence},
     {"begin the flow FILE", "", BeginFlow}},
    {{"FILE has ended", "a sequence or flow has called back", HasCalledBack}});

}

}
