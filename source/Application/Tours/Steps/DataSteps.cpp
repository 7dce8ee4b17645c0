/*
 * Lets a tour prepare and check the game's data: the files in its folder, the player's state and
 * the configuration. Until the first start, a state value goes into the JSON file for new players;
 * once the game has been started or a save is in use, it goes to the running client. Configuration
 * and fixtures can be changed only while the game is closed. Values set by path in a JSON tree
 * pass through SetInTree(), which rejects a path that disagrees with the tree about what is a
 * list.
 */
#include "Application/Tours/Tour.h"
#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/LocalConfigOverrideHelper.h"
#include "Engine/Services/Services.h"
#include "Foundation/AssetLoader.h"
#include "Foundation/Files.h"
#include "Foundation/Text.h"
#include "Hostside/Device/ContentFolder.h"

#include <set>

namespace Tarrowby {

namespace {

namespace fs = std::filesystem;
using Kelvane::CommonSdk::Data;

// --- Files ---

// Returns the path of a file: "content/..." in the tour's own copy of the content, all others among the saved files.
fs::path FileOfTour(Tour &tour, std::string_view name) {
    // The prefix is cut off, so "content/a/b.json" becomes "a/b.json" within the tour's copy.
    if (constexpr std::string_view content = "content/"; name.starts_with(content))
        return tour.Folder().OwnContent(name.substr(content.size()));
    return TourFolder::Below(tour.Folder().Data(), name);
}

void RequireClosedGame(const Tour &tour) {
    if (tour.IsRunning())
        throw TourFailure("The game has read that already: change it while the game is closed");
}

// Throws if the path doesn't fit the tree, since SetPath() would replace what is in the way by a new list or
// dictionary.
void SetInTree(const Value &tree, const std::string &path, const Value &value) {
    // Checks each parent on the way, but not the full path itself. For "a.b[2]" it stops at the
    // dot and at the bracket: "a" must not be a list, and "a.b" must be one.
    for (size_t end = path.find_first_of(".["); end != path.npos; end = path.find_first_of(".[", end + 1)) {
        const std::string parent = path.substr(0, end);
        // A missing parent reads as an empty value, which is no list. So new dictionaries may
        // arise before a dot, but an index into a missing list is refused.
        const bool isList = Data::OptPath<Value>(tree, Value(), parent).IsList();
        if (isList != (path[end] == '['))
            throw TourFailure(Format("{0} can't be set: {1} is {2} list", path, parent, isList ? "a" : "no"));
    }
    Data::SetPath(tree, value, path);
}

void SetInFile(const fs::path &file, const std::string &path, const Value &value) {
    if (!exists(file))
        throw TourFailure("There is no file " + file.string());
    // The const covers only the handle: SetInTree() changes the contents behind it, and these are
    // written back below.
    const Value tree = Json::Parse(ReadFile(file));
    SetInTree(tree, path, value);
    WriteFile(file, Json::Stringify(tree, true));
}

void RemoveFileOfTour(Tour &tour, const TourArguments &with) {
    // remove_all() also takes a folder with all it holds. For a path that doesn't exist it returns
    // 0 instead of throwing, hence the comparison.
    if (remove_all(FileOfTour(tour, with.Text(0))) == 0)
        throw TourFailure("There is no such file");
}

// Restores the newest copy of the file from the workbench's trash, where deleted files and replaced versions lie.
void PutBackFromTrash(Tour &tour, const TourArguments &with) {
    // Each folder in the trash repeats the path that a file has within the content. For
    // "content/a/b.json" the name is "a/b.json", which is then looked for in every one of these
    // folders.
    const fs::path file = FileOfTour(tour, with.Text(0)), name = file.lexically_relative(FileOfTour(tour, "content/"));
    const fs::path trash = tour.Folder().Data() / "trash";
    std::set<fs::path> known;
    // A default-made iterator equals the end, so a missing trash gives an empty loop and then the
    // failure below, not an exception from the file system.
    for (const fs::directory_entry &folder : exists(trash) ? fs::directory_iterator(trash) : fs::directory_iterator()) {
        if (exists(folder.path() / name))
            known.insert(folder.path() / name);
    }
    if (known.empty())
        throw TourFailure("There is no such file in the trash");
    // The set sorts by path, so the last entry lies in the folder whose name sorts highest. That
    // is the newest copy only as long as the folders' names sort by time. The copy itself stays in
    // the trash.
    WriteFile(file, ReadFile(*known.rbegin()));
}

// Copies the files of the folder "kind/name", which lies beside the tours, to where placeOf says.
void UseFixture(Tour &tour, const std::string &kind, const std::string &name,
                const std::function<fs::path(const fs::path &file)> &placeOf) {
    RequireClosedGame(tour);
    const fs::path fixture = TourFolder::Below(TourScript::Folder() / kind, name);
    if (!is_directory(fixture))
        throw TourFailure("There is no folder " + fixture.string());
    // SetInState() looks for the entry "saves": with a save in use, it no longer edits the state
    // for new players.
    tour.Memory("fixtures").Set(kind, name);
    // The path below the fixture is kept, so files in subfolders land in the same subfolders at
    // their destination. Only regular files are copied, so an empty folder leaves nothing behind.
    for (const fs::directory_entry &entry : fs::recursive_directory_iterator(fixture)) {
        if (entry.is_regular_file())
            WriteFile(placeOf(entry.path().lexically_relative(fixture)), ReadFile(entry.path()));
    }
}

Objection FileHasText(Tour &tour, const TourArguments &with) {
    const fs::path file = FileOfTour(tour, with.Text(0));
    if (!exists(file))
        return "There is no file " + with[0];
    return Unless(Contains(ReadFile(file), with.Text(1)), with[0] + " has no " + with[1]);
}

Objection FileIsMissing(Tour &tour, const TourArguments &with) {
    return Unless(!exists(FileOfTour(tour, with.Text(0))), with[0] + " is there");
}

Objection FileHasNewLines(Tour &tour, const TourArguments &with) {
    // A multiset keeps repeated lines apart, so each old line accounts for just one equal new
    // line. If the old file has A, B and the new one A, A, B, C, then the second A and C are
    // added, and NUMBER must be 2. Lines that have disappeared are not counted.
    std::multiset<std::string> known;
    for (std::string &line : Split(ReadFile(FileOfTour(tour, with.Text(2))), '\n'))
        known.insert(std::move(line));
    std::vector<std::string> added;
    for (std::string &line : Split(ReadFile(FileOfTour(tour, with.Text(0))), '\n')) {
        if (const auto found = known.find(line); found != known.end())
            known.erase(found);
        else
            added.push_back(std::move(line));
    }
    // The number must match exactly; more new lines than expected fail as well as fewer.
    return Unless(std::ssize(added) == int(with.Number(1)), with[0] + " has these:\n" + Join("\n", added));
}

// --- State and configuration ---

gs::Client &ClientOfGame(const Tour &tour) {
    if (!tour.IsRunning() || !Norvex::Services::Client())
        throw TourFailure("The game is not running");
    return *Norvex::Services::Client();
}

void SetInState(Tour &tour, const TourArguments &with) {
    // Applies only before the first start and without a save. In all other cases the value goes to
    // the client, so with a save in use this step fails until the game runs.
    if (tour.Starts() == 0 && !tour.Memory("fixtures").Has("saves"))
        return SetInFile(tour.Folder().OwnContent("configuration/state0.json"), with[0], with.Json(1));
    gs::Client &client = ClientOfGame(tour);
    SetInTree(client.State(), with[0], with.Json(1));
    client.Update();
}

// For "pets.available" this is "pets". A path without a dot comes back whole, since substr() stops
// at the end of the text.
std::string RootOf(std::string_view path) { return std::string(path.substr(0, path.find('.'))); }

// Sets values in the game's own configuration. A top-level key may be spread over several files; if it changes, one new
// file replaces them all.
void SetInBaseConfig(Tour &tour, const Dictionary &values) {
    constexpr std::string_view folderName = Norvex::LocalConfigOverrideHelper::BASE_CONFIGS_PATH;
    const AssetLoader content(ContentFolder());
    // Several paths may share a top-level key. The set has it once, so its file is also written
    // only once, with all the changes.
    std::set<std::string> changedRoots;
    for (const auto &[path, value] : values)
        changedRoots.insert(RootOf(path));
    // Read before any file is removed, and changed in memory first: if a path doesn't fit,
    // SetInTree() throws while the files are still as they were.
    const Dictionary config = Norvex::ReadBaseConfiguration(content, folderName, changedRoots);
    for (const auto &[path, value] : values)
        SetInTree(config, std::string(path), value);
    for (const fs::path file : Norvex::BaseConfigurationFiles(content, folderName)) {
        // The stem of a file's name tells its top-level key, whatever folder it is in. Old files
        // left in place would still contribute their values beside the new one.
        if (changedRoots.contains(file.stem()))
            remove(tour.Folder().OwnContent(file));
    }
    // Writes the whole value of the key, not just what has changed, because the files that held
    // the rest are gone by now.
    for (const std::string &root : changedRoots)
        WriteFile(tour.Folder().OwnContent(fs::path("configuration") / folderName / (root + ".json")),
                  Json::Stringify(config[root], true));
}

// Sets the values both in the game's own configuration and in the backend's, since the backend's is laid over the
// game's.
void SetInConfig(Tour &tour, const Dictionary &values) {
    RequireClosedGame(tour);
    // Checks all paths before the first write, so a refused one among several leaves both
    // configurations unchanged.
    for (const auto &[path, value] : values) {
        if (path.find('[') != path.npos)
            throw TourFailure(Format("{0} can't be set: lists of the configuration are set as a whole", path));
    }
    SetInBaseConfig(tour, values);
    for (const auto &[path, value] : values) {
        const std::string root = RootOf(path);
        const fs::path served = tour.Folder().OwnContent("backend/config/" + root + ".json");
        // A served file holds the value of its key without the key itself. So "crm" replaces the
        // whole file, while "crm.enabled" sets "enabled" within it. Without a served file there is
        // nothing to lay over the game's value, and nothing is written.
        if (exists(served) && root == path)
            WriteFile(served, Json::Stringify(value, true));
        else if (exists(served))
            SetInFile(served, std::string(path.substr(root.size() + 1)), value);
    }
}

Value ValueIn(const Dictionary &tree, const std::string &path) {
    return Data::OptPath<Value>(Value(tree), Value(), path);
}

// Compares the values as JSON, where the types of numbers and the order of keys don't matter.
Objection HasValue(const Dictionary &tree, const TourArguments &with) {
    // Both sides go through the same sorting and writing, so the texts differ only if the values
    // do; the text found also serves for the message.
    const std::string found = Json::Stringify(Json::WithSortedKeys(ValueIn(tree, with[0])));
    return Unless(found == Json::Stringify(Json::WithSortedKeys(with.Json(1))), with[0] + " is " + found);
}

Objection HasAtLeast(Tour &tour, const TourArguments &with) {
    const Value found = ValueIn(ClientOfGame(tour).State(), with[0]);
    // The type is tested first, so a missing value or a text gives an objection and is never
    // converted to a number.
    return Unless(found.IsNumber() && Convert<double>(found) >= Convert<double>(with.Json(1)),
                  with[0] + " is " + Json::Stringify(found));
}

Objection ConfigHasValue(Tour &tour, const TourArguments &with) {
    // Called only for its exception when the game is not running; the client itself isn't needed
    // here.
    ClientOfGame(tour);
    return HasValue(Norvex::Services::Config()->CurrentConfig(), with);
}

// The arguments are numbered by the capitalised words of a phrase, from 0. In "set PATH in FILE to
// VALUE" the path is 0, the file 1 and the value 2, so rewording a phrase in another order means
// changing the indices in its function.
const TourVocabulary dataWords(
    "State, configuration and files",
    {{"set state PATH to VALUE", "before the first start: what a new player has; later: in the running game",
      SetInState},
     {"set config PATH to VALUE", "before a start; lists only as a whole",
      [](Tour &tour, const TourArguments &with) { SetInConfig(tour, {{with[0], with.Json(1)}}); }},
     {"set config VALUE", "the same for several: {\"pets.available\": {}, \"crm.enabled\": false}",
      [](Tour &tour, const TourArguments &with) { SetInConfig(tour, with.Json(0).AsDictionary()); }},
     {"use the save NAME", "the files of saves/NAME, before a start",
      [](Tour &tour, const TourArguments &with) {
          // A save goes straight into the data folder, whereas "use the content" below places its
          // files in the tour's own content.
          UseFixture(tour, "saves", with.Text(0), [&](const fs::path &file) { return tour.Folder().Data() / file; });
      }},
     {"use the content NAME", "the files of content/NAME besides the game's, or in their place",
      [](Tour &tour, const TourArguments &with) {
          UseFixture(tour, "content", with.Text(0),
                     [&](const fs::path &file) { return tour.Folder().OwnContent(file); });
      }},
     {"set PATH in FILE to VALUE", "a JSON file: content/..., or below the data folder",
      [](Tour &tour, const TourArguments &with) { SetInFile(FileOfTour(tour, with.Text(1)), with[0], with.Json(2)); }},
     {"write TEXT to FILE", "",
      [](Tour &tour, const TourArguments &with) { WriteFile(FileOfTour(tour, with.Text(1)), with.Text(0)); }},
     {"remove FILE", "", RemoveFileOfTour},
     {"put FILE back from the trash", "content/..., as the workbench has kept it last", PutBackFromTrash}},
    {{"state PATH is VALUE", "null for what is missing",
      [](Tour &tour, const TourArguments &with) { return HasValue(ClientOfGame(tour).State(), with); }},
     {"state PATH is at least VALUE", "", HasAtLeast},
     {"config PATH is VALUE", "", ConfigHasValue},
     {"file FILE has TEXT", "", FileHasText},
     {"file FILE is missing", "", FileIsMissing},
     {"file FILE has NUMBER lines that FILE has not", "content/..., or below the data folder", FileHasNewLines}});

}

}
