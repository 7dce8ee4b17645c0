/*
 * Measures the longest frame while long lists open on the team and inbox screens, and the cost of
 * frames beside a hidden teams' hub. Each benchmark launches the game and uses Show to put a
 * screen on a new canvas, except for the resting run without the hub. The opening ones fill their
 * lists with made-up data, and hand TimeOpening the code that opens them. It counts the rows at
 * the end, so that a list that stayed empty is reported as an error and not as a fast one.
 */
#include "Game/Benchmarks/RunningGame.h"
#include "Game/Inbox/InboxPanelComponent.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Profile/ProfilePage.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Info/ClubInfoBindable.h"
#include "Game/Teams/Search/ClubSearchBindable.h"

#include "Engine/UI/Binding/BindableContainers.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

#include <benchmark/benchmark.h>

extern thread_local int64_t allocations;

namespace Tarrowby {

namespace {

constexpr int32_t fifty = 50;

// The number runs from 1 to 9 and then starts again, so it stays one digit after the 0: 0 gives
// 01, 8 gives 09, and 9 gives 01 again.
std::string BadgeOf(int32_t number) { return Format("Teams_Tex_Icon_0{0}", number % 9 + 1); }

std::vector<ClubsSdk::ClubInfo> FoundTeams() {
    std::vector<ClubsSdk::ClubInfo> teams(fifty);
    for (int32_t i = 0; i < fifty; ++i) {
        teams[size_t(i)].Id = ToText(i);
        teams[size_t(i)].InfoAttributes.Name = Format("Bakers {0}", i);
        teams[size_t(i)].InfoAttributes.Image = BadgeOf(i);
    }
    return teams;
}

ClubsSdk::Club FullTeam() {
    ClubsSdk::Club team;
    team.Id = team.Name = "Bakers";
    team.Image = BadgeOf(0);
    for (int32_t i = 0; i < fifty; ++i) {
        ClubsSdk::MemberUser &member = team.Users[Format("player-{0}", i)];
        // Only player-0 leads, so player-1, whom OpeningATeamOfFifty passes on, is an ordinary
        // member.
        member.Rank = i == 0 ? ClubsSdk::UserRank::Leader : ClubsSdk::UserRank::Member;
        member.Data = {{ClubsServiceWrapper::UnlockedLevelKey, i}, {ClubsServiceWrapper::LastLoginKey, "20000"}};
    }
    return team;
}

RectTransform &NewCanvas() {
    auto *canvas = SceneObject::New<RectTransform>("Canvas")->AddComponent<Canvas>();
    canvas->GetRectTransform()->SetSizeDelta({1080, 1500});
    return *canvas->GetRectTransform();
}

// Shows the screen. Requests about teams are allowed, as they are once the player has reached the map.
SceneObject &Show(std::string_view screen) {
    Norvex::ServiceRef<ClubsServiceWrapper>()->ErrorGetUserTooEarly = false;
    SceneObject &shown = *Instantiate(ContentLoader::Current().Load<Template>(screen)->Root(), &NewCanvas());
    // Makes the screen active even if the template's root is stored as inactive.
    shown.SetActive(true);
    return shown;
}

// Measures the longest frame from the opening of a list until all its rows are there. Nothing is drawn.
template <typename Row>
void TimeOpening(benchmark::State &state, const SceneObject &screen, size_t rows, const Action &open) {
    // Lets the screen settle first, so that the work of showing it does not count as opening the
    // list.
    PlayFrames(60);
    double longest = 0;
    for (auto _ : state) {
        for (int frame = 0; frame < 60; ++frame) {
            const double before = ThreadMilliseconds();
            // Runs inside the first timed frame: if opening takes 12 ms and the frame 5 ms, that
            // frame counts as 17 ms.
            if (frame == 0)
                open();
            PlayFrames(1);
            longest = std::max(longest, ThreadMilliseconds() - before);
        }
    }
    if (screen.GetComponentsInChildren<Row>().size() != rows)
        state.SkipWithError("Not all rows are shown");
    // The benchmark's own time covers all 60 frames, so the longest one needs a counter.
    state.counters["longest ms"] = longest;
}

void OpeningASearchOfFifty(benchmark::State &state) {
    const RunningGame game;
    const SceneObject &hub = Show("teams/Hub");
    TimeOpening<ClubItem>(state, hub, fifty, [&] {
        // Building the fifty teams is part of the first timed frame, too.
        hub.GetComponent<ClubSearchBindable>()->SearchShowCb(FoundTeams());
        hub.GetComponent<ClubsBindable>()->SetAnimatorTrigger("SearchList_Show");
    });
}
BENCHMARK(OpeningASearchOfFifty)->Iterations(1)->Unit(benchmark::kMillisecond);

void OpeningATeamOfFifty(benchmark::State &state) {
    const RunningGame game;
    const SceneObject &hub = Show("teams/Hub");
    TimeOpening<ClubMember>(state, hub, fifty, [&] {
        ClubsBindable &screen = *hub.GetComponent<ClubsBindable>();
        screen.ClubToTeamInfo(FullTeam(), "player-1");
        // Setup takes its data from the screen, so ClubToTeamInfo has to come first.
        hub.GetComponent<ClubInfoBindable>()->Setup(screen.GetClubToTeamInfo());
        screen.SetAnimatorTrigger("Info_Show");
    });
}
BENCHMARK(OpeningATeamOfFifty)->Iterations(1)->Unit(benchmark::kMillisecond);

void OpeningAnInboxOfAHundred(benchmark::State &state) {
    const RunningGame game;
    SceneObject &page = Show("profile/Page");
    // Hidden while the messages are added and during the 60 frames of settling, so that the page
    // becomes active only within the timed opening.
    page.SetActive(false);
    Norvex::ServiceRef<InboxV3Manager>()->DebugAddFakeMessages(100);
    Norvex::ServiceRef<InboxV3Manager>()->GetRemoteMessages();
    TimeOpening<SocialPanelMessageBox>(state, page, 100, [&] {
        page.SetActive(true);
        page.GetComponentInChildren<InboxPanelComponent>(true)->Bind();
        page.GetComponent<IslandCanvasV2ProfilePage>()->OnInboxTabClicked();
    });
}
BENCHMARK(OpeningAnInboxOfAHundred)->Iterations(1)->Unit(benchmark::kMillisecond);

// Measures frames without the teams' hub, and with the hub on a hidden page.
void RestingBesideTheHub(benchmark::State &state) {
    const RunningGame game;
    if (state.range(0))
        Show("teams/Hub").GetTransform()->Find("Views")->Host()->SetActive(false);
    PlayFrames(600);
    // Read after 600 frames, so that allocations from the launch and from showing the hub are left
    // out.
    const int64_t before = allocations;
    for (auto _ : state)
        PlayFrames(1);
    // Divided by the number of iterations: 2400 allocations in 1200 frames are shown as 2.
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(RestingBesideTheHub)->ArgName("hub")->Arg(0)->Arg(1)->Iterations(1200)->Unit(benchmark::kMicrosecond);

}

}
