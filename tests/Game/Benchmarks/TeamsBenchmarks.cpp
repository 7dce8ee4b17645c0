#include "Game/Benchmarks/RunningGame.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Info/ClubInfoBindable.h"
#include "Game/Teams/Search/ClubSearchBindable.h"

#include "Engine/UI/Binding/BindableContainers.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

#include <benchmark/benchmark.h>

namespace Tarrowby {

namespace {

constexpr int32_t fifty = 50;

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
        member.Rank = i == 0 ? ClubsSdk::UserRank::Leader : ClubsSdk::UserRank::Member;
        member.Data = {{ClubsServiceWrapper::UnlockedLevelKey, i}, {ClubsServiceWrapper::LastLoginKey, "20000"}};
    }
    return team;
}

// The longest frame while the list of a long search, or of a full team, opens for the first time; without drawing.
void OpeningFiftyRows(benchmark::State &state) {
    RunningGame game;
    auto *canvas = SceneObject::New<RectTransform>("Teams")->AddComponent<Canvas>();
    canvas->GetRectTransform()->SetSizeDelta({1080, 1500});
    SceneObject *hub =
        Instantiate(ContentLoader::Current().Load<Template>("teams/Hub")->Root(), canvas->GetTransform());
    const auto step = [] { FrameLoop::Current().Step(TimeSpan::FromTicks(166'667)); };
    for (int frame = 0; frame < 60; ++frame)
        step();

    const bool isTeam = state.range(0);
    ClubsBindable &screen = *hub->GetComponent<ClubsBindable>();
    const ClubsSdk::Club team = FullTeam();
    const std::vector<ClubsSdk::ClubInfo> found = FoundTeams();
    double longest = 0;
    for (auto _ : state) {
        for (int frame = 0; frame < 60; ++frame) {
            const double before = ThreadMilliseconds();
            if (frame == 0 && isTeam) {
                screen.ClubToTeamInfo(team, "player-1");
                hub->GetComponent<ClubInfoBindable>()->Setup(screen.GetClubToTeamInfo());
                screen.SetAnimatorTrigger("Info_Show");
            } else if (frame == 0) {
                hub->GetComponent<ClubSearchBindable>()->SearchShowCb(found);
                screen.SetAnimatorTrigger("SearchList_Show");
            }
            step();
            longest = std::max(longest, ThreadMilliseconds() - before);
        }
    }
    const size_t rows =
        isTeam ? hub->GetComponentsInChildren<ClubMember>().size() : hub->GetComponentsInChildren<ClubItem>().size();
    if (rows != size_t(fifty))
        state.SkipWithError("Not all rows are shown");
    state.counters["longest ms"] = longest;
}
BENCHMARK(OpeningFiftyRows)->ArgName("team")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kMillisecond);

}

}
