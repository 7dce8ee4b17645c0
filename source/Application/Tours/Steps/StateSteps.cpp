#include "Application/Tours/Tour.h"
#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FileStoreV3.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Game/Accounts/SignIn/AuthInitializer.h"
#include "GameServices/Client.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/state/StateRecords.h"
#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Accounts/Tokens.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Players.h"

namespace Tarrowby {

namespace {

namespace fs = std::filesystem;

// --- A damaged save ---

std::filesystem::path SavedStateFile(Tour &tour) {
    if (tour.IsRunning())
        throw TourFailure("The game has read that already: change it while the game is closed");
    return Norvex::FileStoreV3::FolderIn(tour.Folder().Data() / "data") /
           Format("{0}.json", gs::state::LocalState::KEY);
}

void RememberSavedState(Tour &tour, const TourArguments &) {
    tour.Memory("state").Set("saved", ReadFile(SavedStateFile(tour)));
}

// Replaces all values at this depth by values of a wrong type, and returns their number.
int32_t SpoilValues(const Dictionary &tree, int32_t depth) {
    int32_t count = 0;
    for (const auto &[key, value] : tree) {
        // Depth 1 means the values of this dictionary itself. With {"a": 5, "b": {"c": "x"}},
        // depth 1 spoils a and b and returns 2, while depth 2 skips a, spoils c and returns 1. A
        // depth below 1 matches nowhere, so the result is 0, which SpoilSavedState reports as a
        // failure.
        if (depth == 1) {
            // A text becomes a list and anything else becomes a text, so the kind changes whatever
            // it was.
            value = value.IsText() ? Value(List{"spoiled"}) : Value("spoiled");
            ++count;
        } else if (value.IsDictionary()) {
            count += SpoilValues(value.AsDictionary(), depth - 1);
        }
    }
    return count;
}

void SpoilSavedState(Tour &tour, const TourArguments &with) {
    const Value *saved = tour.Memory("state").Find("saved");
    if (!saved)
        throw TourFailure("No saved state has been remembered");
    // Parses the remembered text, not the present file. Spoiling twice therefore doesn't add up:
    // each time, the damage is done to the same undamaged state.
    const Dictionary entry = Json::Parse(saved->AsText()).AsDictionary();
    // Relies on AsDictionary() giving access to the same contents and not to a copy, since the
    // values spoiled under "s" have to be in `entry` when it is written below.
    if (SpoilValues(entry["s"].AsDictionary(), with.Number(0)) == 0)
        throw TourFailure("The saved state has no values at that depth");
    WriteFile(SavedStateFile(tour), Json::Stringify(entry));
}

// --- A replaced state ---

// Signs in as another player with the same state, since only a sign-in replaces the whole tree. All other changes by
// the backend only replace branches of it.
void ReplaceState(Tour &tour, const TourArguments &) {
    const std::vector<std::string> players = tour.Backend().Steer<StandIns::Players>()->All();
    if (!tour.IsRunning() || players.empty())
        throw TourFailure("The game has not reached the backend yet");
    const Dictionary tree = tour.Backend().Steer<StandIns::PlayerStates>()->Tree(players.back());
    const std::string twin = "twin";
    // The twin gets the tree of the last player in the list under the social ID "pidtwin", and a
    // linked account by which the sign-in finds it. The token for that account is valid for one
    // day from now.
    tour.Backend().Steer<StandIns::PlayerStates>()->StoreSocial("pid" + twin, tree);
    tour.Backend().Steer<StandIns::Accounts>()->Link(twin, "googlePlay", twin);
    const std::string code = StandIns::ProviderToken("googlePlay", twin, DateTime::UtcNow() + TimeSpan::FromDays(1));

    const Norvex::ServiceRef<gs::Client> client;
    const Dictionary memory = tour.Memory("state"), old = client->State();
    // Keeps the game's own tree, not a clone, so that OldTreeIsUntouched can later see whether
    // something still writes to it.
    memory.Set("old", old);
    // Removes the copy of an earlier replacement. Otherwise the check could compare with that one
    // if this sign-in fails.
    memory.Remove("asItWasLeft");
    // Clones the old tree when the client reports a change, not before the login, so that what the
    // game writes to it until then doesn't count as a change after the replacement. If there are
    // several reports during the wait, the last copy stays.
    const Connection watching = client->OnStateChange.Add(
        [memory, old](const gs::state::StateEventArgs &) { memory.Set("asItWasLeft", Value(old).Clone()); });
    Norvex::ServiceRef<AuthInitializer>()->Login(std::make_shared<Kelvane::AuthSdk::GooglePlayCredentials>(code));
    tour.WaitUntil([&] { return Unless(client->State() != old, "The game still uses its old state"); });
    client->OnStateChange.Remove(watching);
}

Objection OldTreeIsUntouched(Tour &tour, const TourArguments &) {
    const Dictionary memory = tour.Memory("state");
    if (!memory.Has("asItWasLeft"))
        throw TourFailure("No state has been replaced");
    // Both are the same old tree, first as it was at the replacement and then as it is now. An
    // entry in the delta means that something wrote to the tree after that copy was made.
    const List changes =
        Kelvane::CommonSdk::Data::GetDelta(memory["asItWasLeft"].AsDictionary(), memory["old"].AsDictionary());
    return Unless(changes.IsEmpty(), "It has had the changes " + Json::Stringify(changes));
}

// --- Other devices ---

fs::path FilesOfDevice(Tour &tour, std::string_view name) {
    if (tour.IsRunning())
        throw TourFailure("The game must be closed for that");
    return TourFolder::Below(tour.Folder().Root() / "devices", name);
}

// Calls `act` for each folder of saved files. It may move the files, but not the folder, which may be a mount point.
void ForEachFolder(Tour &tour, const std::function<void(const fs::path &folder, const fs::path &name)> &act) {
    for (const fs::path name : {"data", "cache", "settings"}) {
        // Makes sure that each folder exists, so that `act` can list or copy it without asking,
        // even before the game's first start.
        create_directories(tour.Folder().Data() / name);
        act(tour.Folder().Data() / name, name);
    }
}

void PlayOnDevice(Tour &tour, const TourArguments &with) {
    const Dictionary devices = tour.Memory("devices");
    const std::string present = devices.Has("present") ? std::string(devices["present"].AsText()) : "phone";
    const fs::path left = FilesOfDevice(tour, present), taken = FilesOfDevice(tour, with.Text(0));
    // Moves the entries one by one and leaves the folder `from` in place, as ForEachFolder
    // demands.
    const auto move = [](const fs::path &from, const fs::path &to) {
        create_directories(to);
        for (const fs::directory_entry &entry : fs::directory_iterator(from))
            rename(entry, to / entry.path().filename());
    };
    // The present files have to leave before the others come, or the two devices would mix. Going
    // from "phone" to "tablet" moves the saves to devices/phone and then brings in those of
    // devices/tablet; if there are none, the folders stay empty, as on a new device. Naming the
    // present device moves its files out and back again.
    ForEachFolder(tour, [&](const fs::path &folder, const fs::path &name) {
        // Something may lie there already, such as a backup made under this device's name. Its
        // files would mix with the moved ones, and renaming a folder onto one that has entries
        // fails.
        remove_all(left / name);
        move(folder, left / name);
        if (exists(taken / name))
            move(taken / name, folder);
    });
    devices.Set("present", with.Text(0));
}

void BackUpDevice(Tour &tour, const TourArguments &with) {
    const fs::path backup = FilesOfDevice(tour, with.Text(0));
    ForEachFolder(tour, [&](const fs::path &folder, const fs::path &name) {
        create_directories(backup);
        // Clears an earlier backup of that name, so that files deleted since then don't live on in
        // it.
        remove_all(backup / name);
        fs::copy(folder, backup / name, fs::copy_options::recursive);
    });
}

// Copies the purchases of the phone's store, as if the player had the same store account on both devices.
void TakeStoreAccountTo(Tour &tour, const TourArguments &with) {
    const fs::path books = fs::path("data") / "phone" / "store.json", other = FilesOfDevice(tour, with.Text(0)) / books;
    // The file goes where PlayOnDevice looks for it: devices/NAME/data/phone/store.json moves to
    // data/phone/store.json with the rest. A device that was never played on has no such folders
    // yet, so they are created.
    create_directories(other.parent_path());
    fs::copy_file(tour.Folder().Data() / books, other, fs::copy_options::overwrite_existing);
}

void ChangeOnOtherDevice(Tour &tour, const TourArguments &with) {
    const std::vector<std::string> players = tour.Backend().Steer<StandIns::Players>()->All();
    const auto states = tour.Backend().Steer<StandIns::PlayerStates>();
    // Without a player the ID stays empty, so the test below covers both a missing player and one
    // without an account.
    const std::string socialId = players.empty() ? "" : states->SocialIdOf(players.back());
    if (socialId.empty())
        throw TourFailure("The player has no account yet");
    // Changes a clone, so that the backend's tree changes through StoreSocial as a whole and not
    // behind its back.
    const Dictionary tree = Value(states->SocialTree(socialId)).Clone().AsDictionary();
    Kelvane::CommonSdk::Data::SetPath(Value(tree), with.Json(1), with[0]);
    states->StoreSocial(socialId, tree);
}

// --- Comparing two runs ---

void NoteState(Tour &tour, const TourArguments &with) {
    // The client's state goes on changing during the tour, so the note has to be a copy of its
    // own.
    tour.Memory("noted states").Set(with.Text(0), Value(Norvex::Services::Client()->State()).Clone());
}

// Whether two values count as equal. A missing value equals a default one, since reading a value may add it to the
// state. Times may differ by two minutes, since the runs don't wait equally long.
bool AreAlike(const Value &one, const Value &other) {
    if (one.IsNull() || other.IsNull()) {
        // Comparing the JSON text covers all three defaults at once. Other empty values, such as
        // "" or [], don't count as defaults here.
        const std::string present = Json::Stringify(one.IsNull() ? other : one);
        return present == "false" || present == "0" || present == "{}";
    }
    constexpr double firstTime = 1e9, firstTimeInMilliseconds = 1e12;
    if (!one.IsNumber() || !other.IsNumber())
        return false;
    const double first = Convert<double>(one), second = Convert<double>(other);
    const double unit = first < firstTimeInMilliseconds ? 1 : 1000;
    // Numbers above 1e9 are taken for times, in milliseconds if the first is 1e12 or more. So
    // 1700000000 and 1700000090 are alike, being 90 seconds apart, and in milliseconds the
    // difference has to stay below 120000. Smaller numbers, such as 5 and 6, are not alike however
    // close they are.
    return std::min(first, second) > firstTime && std::abs(first - second) < 120 * unit;
}

Objection StateIsAsNoted(Tour &tour, const TourArguments &with) {
    const Value *const noted = tour.Memory("noted states").Find(with.Text(0));
    if (!noted)
        throw TourFailure(Format("Nothing has been noted as {0}", with.Text(0)));
    const auto isLeftOut = [&](std::string_view path) {
        return std::ranges::any_of(with.Json(1).AsList(),
                                   [&](const Value &start) { return path.starts_with(start.AsText()); });
    };
    const Dictionary now = Norvex::Services::Client()->State();
    std::string differences;
    for (const Value &change : Kelvane::CommonSdk::Data::GetDelta(noted->AsDictionary(), now)) {
        std::string path(change.AsList()[0].AsText());
        // In a delta, "<<" after a path means that something is added to the list there.
        if (path.ends_with("<<"))
            path.resize(path.size() - 2);
        const auto valueIn = [&path](const Value &tree) {
            return Kelvane::CommonSdk::Data::OptPath<Value>(tree, Value(), path);
        };
        // Reads both values from the trees instead of the change itself, so that a missing path
        // gives a null value, for which AreAlike has its rule. For an addition to a list, the path
        // now names the list, and the message shows all of it before and after.
        const Value before = valueIn(*noted), after = valueIn(now);
        if (!isLeftOut(path) && !AreAlike(before, after))
            differences += Format("\n{0}: {1}, then {2}", path, Json::Stringify(before), Json::Stringify(after));
    }
    return Unless(differences.empty(), "It differs in" + differences);
}

const TourVocabulary stateWords(
    "The state as a whole",
    {{"remember the saved state", "while the game is closed", RememberSavedState},
     {"spoil the saved state at depth NUMBER", "the remembered one, with all values there of a wrong kind",
      SpoilSavedState},
     {"play on the device NAME",
      "while the game is closed: one with saved files of its own, none at first; that of the start is phone",
      PlayOnDevice},
     {"back up the device as NAME", "while the game is closed: playing on NAME puts these files back", BackUpDevice},
     {"take the store account to the device NAME",
      "before it is played on: its store then knows what was bought on this one", TakeStoreAccountTo},
     {"note the state as NAME", "to compare another run of the same tour with it", NoteState},
     {"have another device set PATH to VALUE", "in the player's state, while this one is in use", ChangeOnOtherDevice},
     {"have the backend replace the state", "by its copy, as at a sign-in; once in a tour", ReplaceState}},
    {{"the replaced state is untouched", "since the game has left it", OldTreeIsUntouched},
     {"the state is as noted in NAME but for VALUE", "a list of what the paths begin with that may differ",
      StateIsAsNoted}});

}

}
