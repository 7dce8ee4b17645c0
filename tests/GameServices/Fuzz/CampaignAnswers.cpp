// No answer of the campaign service may make its client throw, or call back twice for one CheckForActions. Each line of
// the input is an answer: a character that picks the status, and the body. An input that begins with "o" goes to the
// client of the older campaigns.

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "GameServices/GS.h"
#include "GameServices/analytics/NullAnalytics.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/configuration/HardcodedConfiguration.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/net/OfflineNetwork.h"
#include "GameServices/popup/Popup.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"

#include <deque>
#include <unistd.h>

namespace {

// Refilled for each input, so answers that one run leaves over don't reach the next.
std::deque<std::string> campaignAnswers;

struct CampaignNetwork : gs::net::OfflineNetwork {
    explicit CampaignNetwork(gs::system::SystemServices &sys) : sys(sys) {}
    static void Describe(TypeDescription<CampaignNetwork> type) { type.Constructor<gs::system::SystemServices &>(); }

    // Only addresses with "/crm/" use up an answer. Other requests are handled as offline, so they
    // can't shift the order of the campaign answers.
    void Load(gs::net::NetworkRequest request) override {
        if (request.Url.find("/crm/") == std::string::npos || campaignAnswers.empty())
            return OfflineNetwork::Load(std::move(request));
        gs::net::NetworkResponse response(request.RequestId);
        // Any first character but '5' means 200, also the "o" that marks an input for the older
        // client.
        response.Status = campaignAnswers.front()[0] == '5' ? 500 : 200;
        response.Body = ByteView(campaignAnswers.front().substr(1)).Copy();
        response.SetHeaders({{"Content-Type", "application/json"}});
        campaignAnswers.pop_front();
        // The callback runs later from the system services, so the client never gets its answer
        // while it's still inside Load.
        sys.DelayedExecution(0, [callback = request.Callback, response] { callback(response); });
    }

    gs::system::SystemServices &sys;
};
DESCRIBED_TYPE(CampaignNetwork, "gs.net.CampaignNetwork")

struct KnownBackend : gs::backend::Backend {
    static void Describe(TypeDescription<KnownBackend> type) { type.Constructor<>(); }

    // Gives the campaign client a fixed id although this backend never connects and drops every
    // request.
    gs::OptionalText ClientId() const override { return "me"; }
    bool IsConnected() const override { return false; }
    void Connect(Action, Foundation::Delegate<void(const std::string &)>) override {}
    void SendRequest(const gs::connection::Request &) override {}
    void CancelRequest(uint32_t) override {}
};
DESCRIBED_TYPE(KnownBackend, "gs.backend.KnownBackend")

struct KnownConfiguration : gs::configuration::NullConfiguration {
    static void Describe(TypeDescription<KnownConfiguration> type) { type.Constructor<>(); }

    Dictionary Data() const override { return Dictionary(); }
    // Ready from the start with empty data, so nothing has to wait for a configuration that no
    // server will send.
    bool ConfigSourceReady() const override { return true; }
};
DESCRIBED_TYPE(KnownConfiguration, "gs.configuration.KnownConfiguration")

void Require(bool holds) {
    // Aborts, because the fuzzer records an input as failing when the process crashes.
    if (!holds)
        abort();
}

// Plays every event of the older client to its end, as a player would who closes each popup.
void ShowOlder(gs::crm::CustomerRelationshipManager &campaigns) {
    for (const std::string &trigger : campaigns.GetAvailableTriggers()) {
        const auto event = campaigns.checkForEvent(trigger);
        // The loop relies on complete() to move the event on until hasNext() is false. A trigger
        // may also have no event.
        while (event && event->hasNext()) {
            // A step without a popup is just completed. Otherwise the popup is shown, clicked,
            // hidden and then disposed, after which it must not be used again.
            if (gs::popup::Popup *popup = event->popup()) {
                popup->show();
                popup->click("close");
                popup->hide();
                popup->Dispose();
            }
            event->complete();
        }
    }
}

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    const auto folder = std::filesystem::temp_directory_path() / ("CampaignAnswers" + ToText(getpid()));
    Folders::SetRoot(folder);
    // The client may catch an exception and log it, so the console is watched as well.
    Console::AddHandler([](const ConsoleEntry &entry) { Require(entry.kind != ConsoleKind::Exception); });
    const std::vector<std::string> lines = SplitNonEmpty(ByteView(data, size).Text(), "\n");
    campaignAnswers.assign(lines.begin(), lines.end());
    // The size is checked first, as the fuzzer also passes empty input, which goes to the newer
    // client.
    const bool areOlder = size > 0 && data[0] == 'o';
    // The newer client gets a fixed first answer with status 200, so the lines of the input begin
    // with its second campaign request.
    if (!areOlder)
        campaignAnswers.push_front("2{\"assetBundleId\": \"\"}");

    ManualClock clock;
    const Dictionary services{{"gs.net.Network", "gs.net.CampaignNetwork"},
                              {"gs.backend.Backend", "gs.backend.KnownBackend"},
                              {"gs.configuration.Configuration", "gs.configuration.KnownConfiguration"},
                              {"gs.analytics.Analytics", "gs.analytics.NullAnalytics"},
                              {"gs.crm.CustomerRelationshipManager", areOlder
                                                                         ? "gs.crm.CustomerRelationshipManagerV2"
                                                                         : "gs.crm.v3.CustomerRelationshipManagerV3"},
                              {"gs.crm.v3.AssetManager", "gs.crm.v3.MemoryAssetManager"},
                              {"gs.log.LogManager", "gs.log.NullLogManager"}};
    // The campaign url ends in "/crm", so a path appended to it contains the "/crm/" by which
    // CampaignNetwork picks its requests.
    gs::GS::Init({{"gameId", "fuzz"},
                  {"version", 2},
                  {"platform", "android"},
                  {"appVersion", "1"},
                  {"locale", "en"},
                  {"store", "android"},
                  {"deviceIdentifier", "fuzz"},
                  {"crm", Dictionary{{"url", "http://localhost/crm"}, {"userId", "me"}}},
                  {"di", services}},
                 [] {});
    auto &campaigns = gs::GS::GetInjector()->GetService<gs::crm::CustomerRelationshipManager>();
    int open = 0;
    for (int frame = 0; frame < 60; ++frame) {
        // The older client shows its events in every fifth frame up to the last. The frame number
        // serves as the locale, so it differs each time and counts as a change.
        if (areOlder && frame % 5 == 4) {
            ShowOlder(campaigns);
            // Each change of the language makes the client fetch the campaigns again, and so read the next answer.
            gs::GS::GetInjector()->GetService<gs::system::SystemServices>().SetGameLocale(ToText(frame));
        } else if (frame % 5 == 4 && frame < 40) {
            // The newer client gets eight calls, at frames 4 to 39. The 20 frames after them give
            // late answers 4 seconds to arrive.
            ++open;
            campaigns.CheckForActions(
                "map_entry",
                [&open](const gs::crm::v3::actions::CustomerRelationshipActions &actions) {
                    // Either callback closes the call, so a client that used both for one call
                    // would lower the count twice.
                    --open;
                    for (const auto &action : actions) {
                        // Runs each action to its end, so that the content of an answer is used
                        // and not only parsed.
                        action->Start();
                        action->Complete();
                    }
                },
                [&open](const gs::APIError &) { --open; });
        }
        // Advances by the same 0.2 seconds as the frame below, 12 seconds in all, to keep the
        // clock and the frames in step.
        clock.Advance(TimeSpan::FromSeconds(0.2));
        FrameLoop::Current().Step(TimeSpan::FromSeconds(0.2));
    }
    // A call may stay unanswered, so the count may be above 0. Nine callbacks for eight calls
    // would give -1 and fail.
    Require(open >= 0);
    // Ends the client while the counter still exists, since pending callbacks hold a reference to
    // it.
    gs::GS::Reset();
    ResetProcessState();
    std::filesystem::remove_all(folder);
    return 0;
}
