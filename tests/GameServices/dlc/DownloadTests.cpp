/*
 * Runs a client and checks which file addresses the network layer answers, how the platform
 * downloader's text messages turn into DLC events, and what the adapter is told when a package
 * starts. Listen turns each event into one line of text, and Heard hands the lines over and
 * empties the list, so a check sees just what came since the last one. Each test starts the client
 * before it listens or loads.
 */
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Uri.h"
#include "GameServices/ClientFixture.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/dlc/NativeDLC.h"
#include "GameServices/dlc/NotedAdapter.h"
#include "GameServices/net/Network.h"
#include "Hostside/Scene/SceneObject.h"

namespace gs::dlc {

using testing::ElementsAre;

namespace {

// Gives event, relative path, file name, message, code and package id. Only the last part of the
// absolute path is kept, so the text does not depend on the folder: /x/b becomes b.
std::string Line(std::string_view event, const DLCEventArgs &args) {
    return Format("{0} {1} {2} {3} {4} {5}", event, args.RelativePath.value_or("none"),
                  args.AbsolutePath ? std::filesystem::path(*args.AbsolutePath).filename().string() : "none",
                  args.ErrorMessage.value_or("none"), args.ErrorCode, args.dlcId);
}

}

void NotedAdapter::Describe(TypeDescription<NotedAdapter> type) { type.Constructor<>(); }
DESCRIBED_TYPE(NotedAdapter, "gs.dlc.NotedAdapter")

class Downloads : public GSClientTest {
protected:
    void Listen() {
        auto &dlc = Service<DLC>();
        const std::pair<const char *, DLC::Event *> events[] = {
            {"init", &dlc.InitError}, {"manifest", &dlc.ManifestReady}, {"manifest error", &dlc.ManifestError},
            {"file", &dlc.FileReady}, {"file error", &dlc.FileError},   {"finished", &dlc.DLCFinished},
        };
        // The name is copied into the handler, because the handler runs after this loop has ended.
        // A second call in one test would record each event twice.
        for (const auto &[name, event] : events)
            event->Add([this, name = name](const DLCEventArgs &args) { heard.push_back(Line(name, args)); });
    }
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }

    // The callback writes to a local variable, so it has to run within the wait; if it does not,
    // value() throws and the test fails.
    net::NetworkResponse Load(const std::string &address) {
        std::optional<net::NetworkResponse> answer;
        const auto take = [&](const net::NetworkResponse &response) { answer = response; };
        Service<net::Network>().Load(net::NetworkRequest({.url = address, .callback = take}));
        Wait(0.1);
        return answer.value();
    }

    std::vector<std::string> heard;
};

// Files outside the download folder can't be read, whatever address a server or a downloader gives.
TEST_F(Downloads, OnlyDownloadedFilesHaveAddresses) {
    ASSERT_TRUE(Start());
    const std::filesystem::path place = DownloadFolder::PlaceOf("img/a b%.svg").value();
    std::filesystem::create_directories(place.parent_path());
    WriteFile(place, "content");
    WriteFile(folder / "secret", "secret");
    std::filesystem::create_symlink(folder / "secret", DownloadFolder::Path() / "link");
    EXPECT_EQ(Load(Uri::FromFile(place).AbsoluteUri()).GetStringBody(), "content");
    EXPECT_EQ(Load("file://" + place.string()).Status, 200);
    // An outside file, a climb through dots, a link that leads out, the folder itself and an empty
    // path all give the same Unknown result.
    for (const std::filesystem::path &way :
         {folder / "secret", DownloadFolder::Path() / "../../secret", DownloadFolder::Path() / "link",
          DownloadFolder::Path(), std::filesystem::path()})
        EXPECT_EQ(Load("file://" + way.string()).Result, net::NetworkResult::Unknown) << way;
    EXPECT_EQ(DownloadFolder::PlaceOf("img/a%20b%25.svg"), place);
    // Dots are refused even where the result would stay inside, as in a/../b, and encoded names
    // get no other treatment: a/%2E%2E%2Fb decodes to a/../b.
    for (const char *name : {"", "/", "..", "a/../b", "a/./b", "a/%2E%2E%2Fb"})
        EXPECT_FALSE(DownloadFolder::PlaceOf(name)) << name;
}

TEST_F(Downloads, MessagesOfTheDownloaderBecomeEvents) {
    ASSERT_TRUE(Start());
    Listen();
    using Component = HostsideDLCComponent;
    auto *component = SceneObject::Find("gsHostsideDLC")->GetComponent<Component>();
    // Messages are fields parted by commas, with the event first and the package id last. The word
    // hostsideNullArg stands for an absent path, a code that is no number becomes 0, and an
    // unknown event raises nothing.
    const std::tuple<void (Component::*)(const std::string &), const char *, const char *> cases[] = {
        {&Component::onDLCEventReceived, "event_dlc_finished,crm", "finished none none none 0 crm"},
        {&Component::onDLCErrorEventReceived, "event_dlc_init_error,full,-8,crm", "init none none full -8 crm"},
        {&Component::onDLCErrorEventReceived, "event_dlc_init_error,full,many,crm", "init none none full 0 crm"},
        {&Component::onDLCFileEventReceived, "event_dlc_file_ready,a,hostsideNullArg,crm", "file a none none 0 crm"},
        {&Component::onDLCFileErrorEventReceived, "event_dlc_file_error,a,/x/b,gone,-13,crm",
         "file error a b gone -13 crm"},
        {&Component::onDLCFileErrorEventReceived, "event_dlc_manifest_error,a,hostsideNullArg,bad,-7,crm",
         "manifest error a none bad -7 crm"},
        {&Component::onDLCEventReceived, "event_dlc_surprise,crm", nullptr},
    };
    for (const auto &[method, argument, event] : cases) {
        (component->*method)(argument);
        EXPECT_EQ(Heard(), event ? std::vector<std::string>{event} : std::vector<std::string>()) << argument;
    }

    RecordedLog log;
    component->onDLCErrorEventReceived("event_dlc_init_error,full");
    component->onDLCEventReceived("");
    // Both messages lack fields; they raise no event and leave one log line between them.
    EXPECT_THAT(Heard(), testing::IsEmpty());
    EXPECT_EQ(log.Take().size(), 1);
}

TEST_F(Downloads, TheConfigurationDescribesPackages) {
    Use("gs.dlc.DLCAdapter", "gs.dlc.NotedAdapter");
    ASSERT_TRUE(Start());
    Listen();
    auto &dlc = Service<DLC>();
    const auto started = [&] {
        Wait(1);
        return std::exchange(NotedAdapter::starts, {});
    };
    dlc.Start();
    dlc.Start("crm", {{"dlc", 1}}, 5, true);
    dlc.Start("crm", {{"dlc", 2}});
    EXPECT_THAT(started(), ElementsAre("default none 1 False", R"(crm {"manifest":{"dlc":1}} 5 True)",
                                       R"(crm {"manifest":{"dlc":2}} 1 False)"));

    RecordedLog log;
    Service<configuration::Configuration>().SetOverlay(Tree("{__gs: {dlc: {wifi: true, crm: {size: 5}}}}"));
    dlc.Start("other");
    dlc.Start("crm", {{"dlc", 1}});
    dlc.Start("crm", {{"dlc", 2}});
    // A package without its own section gets the whole dlc section, while crm gets just its own.
    // The second manifest for crm is refused with a log line, but the package still starts, with
    // the first manifest.
    EXPECT_THAT(started(), ElementsAre(R"(other {"wifi":true,"crm":{"size":5}} 1 False)",
                                       R"(crm {"size":5,"manifest":{"dlc":1}} 1 False)",
                                       R"(crm {"size":5,"manifest":{"dlc":1}} 1 False)"));
    EXPECT_THAT(log.Take(), ElementsAre("manifest already exists. Can't override for dlcID: crm"));

    backend.Stop();
    dlc.Start();
    EXPECT_THAT(started(), testing::IsEmpty());
    // The list was not emptied before, so this also shows that none of the earlier starts raised
    // an event.
    EXPECT_THAT(Heard(), ElementsAre(testing::MatchesRegex("init none none Connection error: .* -112 default")));
}

}
