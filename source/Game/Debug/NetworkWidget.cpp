/*
 * Shows the state of the connection and the downloads that failed, and lets a tester ask whether
 * bundles can be had, without downloading them. A click on a checker first collects bundle names
 * from level mappings, quests or the list of DLC bundles. A routine then sends the requests in
 * steps with a wait between them, while the page reads progress and failures from the same
 * BundleCheck. The checkers share one CheckRoutines, so a second check can't start while one is
 * running, and the end of the page stops it.
 */
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "CommonSdk/Platform/NetworkState.h"
#include "Engine/Assets/AssetService.h"
#include "Engine/Assets/Bundles/DownloadAssetBundleOperation.h"
#include "Engine/Services/Yielders.h"
#include "Engine/Utilities/NativeUtils.h"
#include "GameServices/Client.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Web/WebRequest.h"

#include <set>

// Tools that show whether this device has a connection, and whether the content network has what the game would
// download.
namespace Tarrowby {

using Norvex::Services;
using Norvex::Yielders;

namespace {

using NameSet = std::set<std::string>;

// Asks for many bundles, some at a time, and lists those that can't be had.
struct BundleCheck {
    static constexpr size_t mostAtOnce = 32;
    struct Request {
        std::string bundle;
        std::string address;
        std::unique_ptr<WebRequest> web;
    };

    // total counts waiting, not names, which has been moved from by then. That relies on waiting
    // being declared before total, since members are initialized in the order of their
    // declaration.
    explicit BundleCheck(NameSet names) : waiting(std::move(names)), total(int(waiting.size())) {}

    bool IsOver() const { return waiting.empty() && running.empty(); }
    // Requests under way don't count as done: with 200 bundles, 100 waiting and 32 running, it is
    // 68 * 100 / 200 = 34. total must not be 0; the routine creates a check only for a set with
    // names in it.
    int32_t Percent() const { return int32_t((total - waiting.size() - running.size()) * 100 / total); }

    void Step() {
        // Finished requests are removed first, so that their places are filled again in the same
        // step.
        std::erase_if(running, [this](const Request &request) {
            if (!request.web->IsOver())
                return false;
            // Success is judged by the error text alone; the response code is just logged.
            if (const std::string error = request.web->Error(); !error.empty()) {
                Console::Log(Format("Uri: {0}, Result: {1}, Response Code: {2}", request.address, error,
                                    request.web->ResponseCode()));
                failed.push_back(request.bundle);
            }
            return true;
        });
        while (running.size() < mostAtOnce && !waiting.empty()) {
            std::string bundle = waiting.extract(waiting.begin()).value();
            std::string address = Services::Asset()->GetDownloadUrlForBundle(bundle).value_or("");
            // HEAD asks for the headers without the body, so even a big bundle costs no download.
            auto web = std::make_unique<WebRequest>("HEAD", address);
            web->Send();
            running.push_back({std::move(bundle), std::move(address), std::move(web)});
        }
    }

    NameSet waiting;
    const size_t total;
    std::vector<Request> running;
    std::vector<std::string> failed;
};

// The bundles that one of the checks has to ask for.
struct BundlesToCheck {
    NameSet bundles;
    // Levels that are in no bundle.
    std::vector<std::string> unknownLevels = {};

    // Drops null entries and built-in bundles. Names that come twice are merged by the set.
    void Add(const Norvex::BundleEntry &bundle) {
        if (bundle && !bundle->IsBuiltIn())
            bundles.insert(bundle->Name);
    }
};

// Runs one check at a time, and ends with the page.
struct CheckRoutines : RoutineOwner {
    Routine levelMappingChecker;
};

BundlesToCheck BundlesOfLevels(const LevelMappingConfig::Mapping LevelMappingConfig::*main,
                               const LevelMappingConfig::Mapping LevelMappingConfig::*newMechanics) {
    BundlesToCheck found;
    const auto *const config = FindConfig<LevelMappingConfig>();
    if (!config)
        return found;
    // A level that occurs under several numbers or in both mappings is looked up once.
    NameSet levels;
    for (const auto *mapping : {&(config->*main), &(config->*newMechanics)})
        for (const auto &[number, level] : *mapping)
            levels.insert(level);
    const Norvex::AssetService &assets = *Services::Asset();
    // Levels without a bundle are passed over here; only the search through the quests reports
    // them.
    for (const std::string &level : levels)
        if (const std::optional<std::string> bundle = assets.AssetBundleForGuid(level))
            found.Add(assets.TryGetBundleManifestForBundle(*bundle));
    return found;
}

BundlesToCheck AllDownloadedBundles() {
    BundlesToCheck found;
    // Goes past Add, so built-in bundles aren't filtered out here.
    for (const Norvex::BundleEntry &bundle : Services::Asset()->GetAllDlcBundleManifests())
        found.bundles.insert(bundle->Name);
    return found;
}

// The bundles of the events that still have levels to play.
template <typename Quest>
BundlesToCheck BundlesOfQuests() {
    using Norvex::QuestModelState;
    BundlesToCheck found;
    const auto *const quests = FindFeature<Norvex::IQuestModelManager>();
    for (const Quest *quest : quests ? quests->GetQuestsByType<Quest>() : std::vector<Quest *>()) {
        const QuestModelState state = quest->State();
        if (state == QuestModelState::RewardsGranted || state == QuestModelState::Completed ||
            state == QuestModelState::Expired)
            continue;
        for (const List &pool : {quest->LevelPool1(), quest->LevelPool2(), quest->LevelPool3(), quest->LevelPool4(),
                                 quest->LevelPool5()}) {
            if (!pool)
                continue;
            for (const Value &entry : pool) {
                const std::string level(entry.AsText());
                const Norvex::BundleEntry bundle = Services::Asset()->TryGetBundleManifestForAssetGuid(level);
                // Add ignores a null bundle, but the level is noted below. A built-in bundle is
                // known, so it appears in neither list.
                found.Add(bundle);
                if (!bundle)
                    found.unknownLevels.push_back(level);
            }
        }
    }
    return found;
}

// Checks the bundles, and shows the results on the page. Each page does this only once: the first results stay.
Routine CheckAssetBundlesServerAvailability(DebugForm page, DebugPart results,
                                            std::shared_ptr<std::optional<BundleCheck>> check, BundlesToCheck wanted) {
    // With an earlier check present, a further click sends nothing and can only bring up the list
    // of unknown levels.
    if (wanted.bundles.empty() || *check) {
        co_await Yielders::YieldNull();
        if (wanted.bundles.empty())
            page.ShowModalScrollableTextPopup("Asset Bundle Checker", "There are no DLC asset bundles to check");
    } else {
        // Takes the names away but leaves unknownLevels, which is still needed at the end.
        check->emplace(std::move(wanted.bundles));
        results.Rebuild();
        while (!(*check)->IsOver()) {
            (*check)->Step();
            // Gives up control between steps, so the requests can move on and the page can draw
            // the progress.
            co_await Yielders::YieldNull();
        }
        // IsOver holds now, so this rebuild leaves the slider out and keeps the list of failures.
        results.Rebuild();
    }
    if (!wanted.unknownLevels.empty())
        page.ShowModalScrollableTextPopup("Levels With No Known Asset Bundles", Join("\n", wanted.unknownLevels));
}

void AddChecker(const DebugForm &page, const std::shared_ptr<CheckRoutines> &routines, std::string_view title,
                std::string_view caption, std::string_view container, const std::function<BundlesToCheck()> &find) {
    const DebugForm box = page.AddChildBox(title);
    // One check for each call of AddChecker, empty until the first click that finds bundles.
    const auto check = std::make_shared<std::optional<BundleCheck>>();
    // Made before the button because the click needs it, but filled only when the part is added
    // below.
    const auto results = std::make_shared<DebugPart>();
    box.Button(caption, [=] {
        // Looks at the shared routine, so a check begun from another box also blocks this one.
        if (!routines->levelMappingChecker.IsOver()) {
            page.ShowModalScrollableTextPopup("Slow Down!",
                                              "There is already an asset bundle checker running. Wait for it to finish "
                                              "before starting a new one.");
            return;
        }
        // find runs at the click, so it sees the config and quests of that moment. The routine has
        // copies of its arguments, which last through its waits.
        const Routine started = CheckAssetBundlesServerAvailability(page, *results, check, find());
        routines->levelMappingChecker = started;
        routines->StartRoutine(started);
    });
    *results = box.Part(
        [check](const DebugForm &place) {
            if (!*check)
                return;
            if (!(*check)->IsOver())
                place.Slider(Format("Progress Checking {0} Bundles", (*check)->total),
                             [check] { return (*check)->Percent(); }, nullptr,
                             {.from = 0, .to = 100, .reads = ReadAgain::EveryFrame});
            // The newest first.
            place.Lines([check] { return std::vector((*check)->failed.rbegin(), (*check)->failed.rend()); }, {},
                        {.reads = ReadAgain::EverySecond, .height = 200, .color = "red"});
        },
        container);
}

// Without a slash rfind gives npos, and adding 1 wraps to 0, so the whole text is returned. With
// slashes, a/b/c gives c.
std::string AfterLastSlash(const std::string &address) { return address.substr(address.rfind('/') + 1); }

}

MENU_TOOL(NetworkWidget, "Default/Network") {
    const DebugForm status = page.AddChildBox("Connection Status");
    const auto addLight = [&status](std::string_view caption, bool (*isGood)(), ReadAgain reads) {
        const auto color = [isGood] { return isGood() ? Color(0.1f, 0.73f, 0.098f) : Color(1, 0, 0); };
        return status.Text(std::string(caption) + ": {0}",
                           [isGood] { return isGood() ? "Connected" : "Not connected"; },
                           {.reads = reads, .color = color});
    };
    // Not polled: the handler below refreshes it when the status changes. Reachability has no such
    // handler here and is read every second.
    const DebugRow connection =
        addLight("ConnectionService Status", [] { return Services::Client()->HasConnectivity(); }, ReadAgain::Never);
    addLight("Reachability Status", &Kelvane::CommonSdk::NetworkState::IsReachable, ReadAgain::EverySecond);
    if (auto *const client = FindFeature<gs::Client>())
        client->OnConnectionStatusChange.Add({page.Root(), [connection](const auto &) { connection.Refresh(); }});

    const DebugForm errors = page.AddChildBox("Asset Bundle Network Errors");
    using Download = Norvex::DownloadAssetBundleOperation;
    // These names are from the time the page was built, while the button reads the addresses at
    // the click.
    std::vector<std::string> failed;
    std::ranges::transform(Download::failedDownloads(), std::back_inserter(failed), &AfterLastSlash);
    errors.Lines(failed, {}, {.height = failed.empty() ? 32.0f : 200.0f});
    errors.Button("Copy All URLs to Clipboard", [] {
        if (const std::vector<std::string> &addresses = Download::failedDownloads(); !addresses.empty())
            Norvex::NativeUtils::CopyToClipboard(Join("\n", addresses));
    });

    const auto routines = std::make_shared<CheckRoutines>();
    // A running check would otherwise outlive the page it reports to.
    page.AtEnd([routines] { routines->StopAllRoutines(); });
    using Levels = LevelMappingConfig;
    AddChecker(
        page, routines, "Level Mapping Bundle Checker", "Check Default Level Mapping Bundles",
        "defaultMappingContainer",
        [] { return BundlesOfLevels(&Levels::DefaultProgression, &Levels::NewMechanicsFromPortalDefaultProgression); });
    AddChecker(page, routines, "Riruriz Ida Bundle Checker", "Check Riruriz Ida Level Mapping Bundles",
               "rrMappingContainer", [] {
                   return BundlesOfLevels(&Levels::RainbowRunProgression,
                                          &Levels::RainbowRunNewMechanicsFromPortalProgression);
               });
    AddChecker(page, routines, "DLC Bundle Checker", "Check All DLC Bundles", "dlcContainer", &AllDownloadedBundles);
    AddChecker(page, routines, "Biscane Walk Bundle Checker", "Check All Biscane Walk Bundles", "bwContainer",
               &BundlesOfQuests<BiscaneWalkQuestModel>);
    AddChecker(page, routines, "RuDo Bundle Checker", "Check All RuDo Bundles", "tierChallengeContainer",
               &BundlesOfQuests<TierChallengeQuestModel>);
}

}
