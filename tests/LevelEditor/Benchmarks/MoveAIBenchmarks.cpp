#include "Game/LevelNumbers.h"
#include "LevelEditor/Soak/SoakGame.h"

#include "Foundation/Format.h"
#include "Hostside/Scene/ContentLoader.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <numbers>

namespace LevelEditor {

namespace {

using Quality = MoveAISettings::AIQuality;

template <typename T>
const T &Load(const std::string &identifier) {
    return *ContentLoader::Current().Load<T>(identifier);
}

SoakGameInit InitFor(int32_t number, Quality quality) {
    SoakGameInit init;
    init.level = &Load<MatchGame::AbstractLevelDefinition>(Format("levels/{0:000}", number));
    init.aiSettings = &Load<MoveAISettings>("pexlar/move-ai/Settings");
    init.availableBoardMovesHelperDefinition =
        &Load<MatchGame::AvailableBoardMovesHelperDefinition>("help/Moves#Finder");
    init.aiQuality = quality;
    init.gameMode = init.level->GameMode();
    return init;
}

// The processor time of all threads.
double BusyTime() {
    timespec time;
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

struct Played {
    int32_t wins = 0;
    double moves = 0;
    double seconds = 0;
    double busySeconds = 0;
};

Played Play(SoakGames &threads, const SoakGameInit &init, int32_t games) {
    const auto start = std::chrono::steady_clock::now();
    const double busyStart = BusyTime();
    MatchGame::BlindGame::PrepareDefinitions(init);
    for (int32_t seed = 1; seed <= games; ++seed) {
        auto own = std::make_shared<SoakGameInit>(init);
        own->seed = own->seedAI = seed;
        threads.Add(std::move(own));
    }
    Played played;
    while (const std::shared_ptr<SoakGameStats> stats = threads.Take()) {
        played.wins += stats->gameWon();
        played.moves += stats->GetStat(SoakGameStats::StatType::MOVES_MADE);
    }
    played.seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    played.busySeconds = BusyTime() - busyStart;
    return played;
}

// Plays whole games in which the AI tries every move, on this number of threads. One thread should make 3,000 moves a
// second, and eight threads seven times as many.
void Moves(benchmark::State &state) {
    const MatchGame::BaseBoardServices services;
    SoakGames threads(static_cast<int32_t>(state.range(0)));
    Played all;
    for (auto _ : state) {
        const Played played = Play(threads, InitFor(15, Quality::High), 500);
        all.moves += played.moves;
        all.seconds += played.seconds;
        all.busySeconds += played.busySeconds;
    }
    state.counters["moves"] = all.moves / all.seconds;
    // The moves in each second of processor time, which hardly depends on what else the machine does.
    state.counters["ofEachCore"] = all.moves / all.busySeconds;
}
BENCHMARK(Moves)->ArgName("threads")->Arg(1)->Arg(8)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

// The average difference between two win rates, each measured in this number of games, if only chance makes them
// differ.
double NoiseOf(double first, double second, int32_t games) {
    return std::sqrt(2 / std::numbers::pi * (first * (1 - first) + second * (1 - second)) / games);
}

// How often the AI wins, and how far its win rate is from that of the greedy player, for whom the levels are made: on
// average, and in the worst level. Part of the difference is chance; `GAMES=1000` reduces that part.
void WinRates(benchmark::State &state) {
    const MatchGame::BaseBoardServices services;
    const char *const wanted = std::getenv("GAMES");
    const int32_t games = wanted ? std::atoi(wanted) : 100;
    const auto quality = static_cast<Quality>(state.range(0));
    SoakGames threads;
    double won = 0, greedyWon = 0, difference = 0, noise = 0;
    std::pair<double, int32_t> worst;
    for (auto _ : state) {
        for (const int32_t number : LevelNumbers()) {
            const SoakGameInit init = InitFor(number, quality);
            const double rate = 100.0 * Play(threads, init, games).wins / games;
            const double greedy =
                100.0 * MatchGame::PlayGames(*init.level, MatchGame::SimplePlayer::Greedy, games, 1).wins / games;
            won += rate;
            greedyWon += greedy;
            difference += std::abs(rate - greedy);
            noise += 100 * NoiseOf(rate / 100, greedy / 100, games);
            worst = std::max(worst, {std::abs(rate - greedy), number});
        }
    }
    const auto levels = static_cast<double>(LevelNumbers().size());
    state.counters["won"] = won / levels;
    state.counters["greedyWon"] = greedyWon / levels;
    state.counters["difference"] = difference / levels;
    state.counters["noise"] = noise / levels;
    state.counters["most"] = worst.first;
    state.counters["inLevel"] = worst.second;
}
BENCHMARK(WinRates)->ArgName("quality")->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond)->Iterations(1);

}

}
