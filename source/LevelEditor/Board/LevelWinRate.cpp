/*
 * Measures how often a simple player wins a level, first without a pet and then with each suitable
 * pet in turn. Begin starts the first series, and OnUpdate collects the finished games, shows them
 * and starts the next series once GAMES have been played. The pointer measured says which result
 * the running series fills: the plain one or that of an element of pets. End stops the games but
 * keeps the figures, which are then marked as outdated.
 */
#include "LevelEditor/Board/LevelWinRate.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Pets/PetDefinition.h"
#include "Game/Powers/BlindPowers.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Frames/SteppedTime.h"
#include "LevelEditor/Board/Checks/LevelNames.h"
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include <numeric>

namespace LevelEditor {

using namespace MatchGame;

void LevelWinRate::Begin(std::shared_ptr<const PlayedCopy> level) {
    // The old games go first, since they were started with the level of the copy that is replaced
    // below.
    running.reset();
    result = {};
    isOutdated = false;
    untilShown = 0;
    copy = std::move(level);
    // Created once and used again for later levels.
    if (!services)
        services.emplace(false);
    Host()->SetActive(true);
    // If the setup throws, running stays null, so OnUpdate leaves the message in place.
    try {
        pets = PetsFor(*copy->Level());
        Play(nullptr);
        Show();
    } catch (const std::exception &error) {
        rate->SetText("It can't be played");
        details->SetText(error.what());
    }
}

std::vector<LevelWinRate::PetGames> LevelWinRate::PetsFor(const AbstractLevelDefinition &definition) {
    std::vector<PetGames> found;
    const auto *const level = dynamic_cast<const Tarrowby::LevelDefinition *>(&definition);
    // Without a ranking there are no pets, and only the plain series is played.
    const auto ranking = level ? PexlarProjectHelpers_LevelEditing::RankPets(*level) : std::nullopt;
    if (!ranking)
        return found;
    const int32_t number = LevelNames::GetLevelContainer(level, false).levelIdx;
    for (const Tarrowby::SuggestedPet::PetData &suggested : ranking->suggested) {
        const auto *const pet = dynamic_cast<const Tarrowby::PetDefinition *>(suggested.definition.Get());
        // On level 20 a pet that unlocks at 20 takes part and one that unlocks at 21 doesn't. A
        // negative number lets all of them in. The order of the ranking is kept, which
        // DetailsOfPets relies on.
        if (pet && (number < 0 || pet->UnlockLevel() <= number))
            found.push_back(
                {pet->Name(),
                 std::make_shared<Tarrowby::BlindPower>(Tarrowby::FindPetSupply(pet->Name()), Tarrowby::GamePowers()),
                 {}});
    }
    return found;
}

void LevelWinRate::Play(PetGames *pet) {
    running.reset();
    // This can point into pets, so that vector must not grow or shrink while a series runs.
    measured = pet ? &pet->result : &result;
    LevelGamesInit init;
    init.level = copy->Level();
    init.player = MatchGame::SimplePlayer::Greedy;
    init.games = GAMES;
    init.services = &*services;
    if (pet)
        init.companions = Tarrowby::BlindPower::CompanionsOf({pet->power});
    running = std::make_unique<RunningLevelGames>(init);
}

void LevelWinRate::End() {
    running.reset();
    // A repeated call stops here, as the text already says that the level has changed.
    if (std::exchange(isOutdated, true) || !copy || !rate)
        return;
    Show();
}

void LevelWinRate::OnUpdate() {
    constexpr float interval = 0.1F;
    untilShown -= FrameTime::UnscaledDelta();
    if (!running || untilShown > 0)
        return;
    // With stepped time every run must have the same results, so games are played one after another.
    const bool isStepped = SteppedTime::IsOn();
    // Waits for exactly one more game, and the sum below is limited to the same number, so the
    // speed of the computer doesn't affect the figures.
    if (isStepped)
        running->WaitFor(measured->games + 1);
    else if (running->Count() == measured->games)
        return;
    // Not reached when there is no new game, so the next frame looks again instead of waiting for
    // the interval.
    untilShown = interval;
    try {
        *measured = isStepped ? running->Sum(measured->games + 1) : running->Sum();
        if (measured->games == GAMES) {
            // Pets without any games haven't had their turn, so the first of them is next. When
            // there is none, the measurement is complete.
            const auto next = std::ranges::find(pets, 0, [](const PetGames &pet) { return pet.result.games; });
            if (next != pets.end())
                Play(&*next);
            else
                running.reset();
        }
        // Comes after the switch to the next series, because the text about pets depends on
        // whether something is still running.
        Show();
    } catch (const std::exception &error) {
        running.reset();
        rate->SetText("A game has failed");
        details->SetText(error.what());
    }
}

std::string LevelWinRate::BandOf(float share) const {
    // The first match wins, so the bands must be sorted from the highest share down. With limits
    // 0.8, 0.5 and 0, a share of 0.6 gets the second band.
    const auto band = std::ranges::find_if(bands, [share](const Band &each) { return share >= each.share; });
    return band == bands.end() ? "" : band->name;
}

void LevelWinRate::Show() {
    if (result.games == 0) {
        rate->SetText(isOutdated ? "The level has changed" : "The first games are being played");
        return details->SetText("");
    }
    const float share = float(result.wins) / float(result.games);
    rate->SetText(Format("{0:0} % won: {1}", share * 100, BandOf(share)));
    details->SetText(Details());
}

std::string LevelWinRate::Details() const {
    std::vector<std::string> lines{Format("{0:N0} games{1}", result.games,
                                          isOutdated             ? ", before the last change"
                                          : result.games < GAMES ? ", more to come"
                                                                 : "")};
    const auto add = [&](std::string line) { lines.push_back(std::move(line)); };
    if (std::string withPets = DetailsOfPets(); !withPets.empty())
        add(std::move(withPets));
    // Guards the divisions by the number of wins and the access to the first and last win.
    if (result.wins > 0) {
        const int64_t left = std::accumulate(result.won.begin(), result.won.end(), int64_t(0),
                                             [](int64_t sum, const auto &win) { return sum + win.movesLeft; });
        add(Format("{0:F1} of {1} moves left", double(left) / result.wins, result.moves));
        // Reads as a range only if the wins are sorted by score, lowest first.
        add(Format("{0:N0} to {1:N0} points", result.won.front().score, result.won.back().score));
        if (const auto *const model = copy->Level()->GetModel<Tarrowby::LevelModel>()) {
            std::array<int32_t, 4> wins{};
            // Each win counts only for its exact number of stars. Wins without a star go to index
            // 0, which isn't shown, so the three percentages can add up to less than 100.
            for (const LevelGames::Win &win : result.won)
                ++wins[size_t(std::clamp(model->GetStarsWithScore(win.score), 0, 3))];
            add(Format("One star {0:0} %, two {1:0} %, three {2:0} %", 100.0 * wins[1] / result.wins,
                       100.0 * wins[2] / result.wins, 100.0 * wins[3] / result.wins));
        }
        add(Format("Scores that would fit: two stars {0:N0}, three {1:N0}", result.SecondStar(), result.ThirdStar()));
    }
    const int32_t lost = result.games - result.wins;
    std::vector<std::string> open;
    for (const auto &[goal, left] : result.goalsLeft) {
        // An average over the lost games: 10 pieces left in 4 losses are shown as 2.5. Without
        // losses nothing is divided.
        if (lost > 0 && left > 0)
            open.push_back(Format("{0} {1:F1}", goal, double(left) / lost));
    }
    if (!open.empty())
        add("Missing when lost: " + Join(", ", open));
    if (result.withoutLegalMove > 0)
        add(Format("Ended without a legal move: {0}", result.withoutLegalMove));
    return Join("\n", lines);
}

// Names only pets that have played all of their games.
std::string LevelWinRate::DetailsOfPets() const {
    std::vector<std::string> rates;
    const PetGames *best = nullptr;
    for (const PetGames &each : pets) {
        // Pets play in the order of the list, so none after the first unfinished one can be
        // complete.
        if (each.result.games < GAMES)
            break;
        rates.push_back(Format("{0} {1} %", each.pet, each.Percent()));
        // On a tie the pet that ranks higher stays the best.
        if (!best || each.result.wins > best->result.wins)
            best = &each;
    }
    if (rates.empty())
        return pets.empty() || !running ? "" : "Won with a pet: …";
    std::string text = "Won with a pet: " + Join(", ", rates) + (rates.size() < pets.size() && running ? " …" : "");
    // With less, another thousand games could have another winner.
    constexpr int32_t clearLead = GAMES * 4 / 100;
    // Compares only when all pets are done. If the first pet is itself the best, the lead is 0 and
    // nothing is suggested; if GAMES were 1000, another pet would need at least 40 more wins.
    if (rates.size() == pets.size() && best->result.wins - pets.front().result.wins >= clearLead)
        text += Format("\nThe card calls {0} the best: begin \"Pets override\" with {1}", pets.front().pet, best->pet);
    return text;
}

void LevelWinRate::Band::Describe(TypeDescription<Band> type) { type.Fields<&Band::share, &Band::name>(); }
void LevelWinRate::Describe(TypeDescription<LevelWinRate> type) {
    type.Base<Component>().Fields<&LevelWinRate::rate, &LevelWinRate::details, &LevelWinRate::bands>();
}
DESCRIBED_TYPE(LevelWinRate, "LevelEditor.LevelWinRate")

}
