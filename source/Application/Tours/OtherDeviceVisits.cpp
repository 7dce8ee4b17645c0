#include "Application/Tours/OtherDeviceVisits.h"

#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Types.h"
#include "StandIns/Backend/Accounts/Accounts.h"

#include <cstdio>

namespace Tarrowby {

namespace fs = std::filesystem;

static void PlayStep(Tour &tour, std::string_view text) {
    const auto step = TourVocabulary::ReadStep(text);
    step.phrase->play(tour, step.arguments);
}

OtherDeviceVisits::OtherDeviceVisits(Tour &tour, const std::string &script)
    : tour(tour), script(TourScript::Read("steps/visits/" + script)),
      files(tour.Folder().Root() / "devices" / "visited") {}

void OtherDeviceVisits::Look() {
    if (isVisiting || !tour.IsRunning())
        return;
    // Waits for the changes from the other device, since the map is loaded again with them, and a tap at that moment
    // would be lost.
    if (std::exchange(hasNews, false))
        tour.Wait(TimeSpan::FromSeconds(1));
    if (tour.Starts() == 1 && !exists(files))
        CopyDevice();
}

// Holds the identifier by which the game knows the device. A soak test deletes it.
static const fs::path identifierFile = fs::path("data") / "com.kelvane.gs" / "Kelvane.OstrelSdk" / "ostrel";

// The version of the state in this file.
static std::string VersionIn(const fs::path &file) {
    return exists(file) ? Lenient<std::string>(Json::Parse(ReadFile(file)).AsDictionary(), "sv").value_or("") : "";
}

// Copies the saved files for the second device, once the backend has the player's account and current state: a real
// second device would get both from there.
void OtherDeviceVisits::CopyDevice() const {
    const fs::path store = tour.Folder().Data() / "data" / "store",
                   unsent = tour.Folder().Data() / "data" / "com.kelvane.gs" / "gemuserevent" / "confirmed";
    const std::string version = VersionIn(store / "gs.state.LocalState.json");
    const auto isSame = TourVocabulary::ReadCondition("the backend has the same state");
    if (!exists(tour.Folder().Data() / identifierFile) || !Contains(version, ":pid") ||
        version != VersionIn(store / "gs.state.BaseState.json") ||
        !isSame.phrase->check(tour, isSame.arguments).empty() || (exists(unsent) && !fs::is_empty(unsent)))
        return;
    create_directories(files);
    for (const fs::path name : {"data", "cache", "settings"})
        if (exists(tour.Folder().Data() / name))
            fs::copy(tour.Folder().Data() / name, files / name, fs::copy_options::recursive);
    GiveOwnName();
}

// Gives the copied device an identifier of its own, so that the servers can tell the two devices apart.
void OtherDeviceVisits::GiveOwnName() const {
    const fs::path phone = files / "data" / "phone" / "device.json", game = files / identifierFile;
    const std::string former = ReadFile(game), own = ToUpper(ToText(Uuid::Random()));
    WriteFile(game, own);
    WriteFile(phone, Json::Stringify(Dictionary{{"ostrel", own}}));
    for (const std::string_view end : {"json", "bak"})
        remove(files / "data" / "store" / Format("gs.backend.HttpBackend.{0}", end));
    const auto accounts = tour.Backend().Steer<StandIns::Accounts>();
    accounts->Link(accounts->PlayerOf("guest", former), "guest", own);
}

void OtherDeviceVisits::Visit() {
    // There is no visit during another one, before the saved files are copied, or in a tour that plays on several
    // devices itself.
    if (isVisiting || !exists(files) || tour.Memory("devices").Has("present"))
        return;
    isVisiting = hasNews = true;
    std::printf("Another device is played before %s\n", Split(tour.Origin(), '\n').front().c_str());
    tour.PlayAside([this] {
        PlayStep(tour, "play on the device visited");
        PlayStep(tour, "start the backend");
        try {
            Play();
        } catch (const TourFailure &failure) {
            std::fprintf(stderr, "%s\nNot all was played on the other device: %s\n", tour.Origin().c_str(),
                         failure.what());
        }
        if (tour.IsRunning())
            tour.Close();
        PlayStep(tour, "play on the device phone");
    });
    isVisiting = false;
}

void OtherDeviceVisits::Play() const {
    for (size_t next = 0; next < script.lines.size();) {
        const TourScript::Line &line = script.lines[next++];
        if (line.step.phrase)
            line.step.phrase->play(tour, line.step.arguments);
        else if (line.condition.phrase->check(tour, line.condition.arguments).empty())
            next = line.next;
    }
}

}
