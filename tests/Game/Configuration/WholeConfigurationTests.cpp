#include "Game/GameFixture.h"
#include "Game/Tuning/LosingPlayer.h"
#include "StandIns/Backend/Seed.h"

#include "Engine/Services/Configuration/BaseConfiguration.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Hostside/Scene/ContentLoader.h"

#include <cstring>
#include <ranges>

// What the address sanitizer knows of a block on the heap. Declared here, as GCC comes without the sanitizer's header.
extern "C" int __sanitizer_get_ownership(const volatile void *begin);
extern "C" size_t __sanitizer_get_allocated_size(const volatile void *begin);

namespace Tarrowby {
namespace {

using namespace Norvex;

Dictionary BaseRoots() { return ReadBaseConfiguration(ContentLoader::Current(), "roots"); }

Dictionary SeededRoots() {
    const Dictionary roots;
    for (const auto &[name, root] : StandIns::Seed("content/backend", DateTime::UtcNow()).ReadFolder("config"))
        roots.Set(name, root);
    // Leaves out keys that the game has no roots for: the client of the game services reads "__gs", and analytics read
    // "experiments".
    for (const char *key : {"__gs", "experiments"})
        roots.Remove(key);
    return roots;
}

// The keys that neither BaseRoots nor SeededRoots has.
Dictionary FurtherKeys() { return Json::Parse(ReadFile("tests/Game/Configuration/further-keys.json")).AsDictionary(); }

void AddMissingKeys(const Dictionary &tree, const Dictionary &further) {
    for (const auto &[key, value] : further) {
        if (const Value *own = tree.Find(key); own && own->IsDictionary() && value.IsDictionary())
            AddMissingKeys(own->AsDictionary(), value.AsDictionary());
        else
            tree.Set(key, value);
    }
}

// Returns a copy of the tree in which value number `countdown`, counted from 0, is of a wrong kind. If there is such a
// value, `countdown` is negative afterwards.
Value WithWrongKind(const Value &value, int &countdown) {
    if (countdown-- == 0)
        return value.IsDictionary() || value.IsList() ? Value("wrong") : Json::Parse("[[]]");
    if (value.IsList()) {
        const List items;
        for (const Value &item : value.AsList())
            items.Add(WithWrongKind(item, countdown));
        return items;
    }
    if (!value.IsDictionary())
        return value;
    const Dictionary members;
    for (const auto &[key, member] : value.AsDictionary())
        members.Set(key, WithWrongKind(member, countdown));
    return members;
}

// Returns the path of the value at which the countdown comes to 0, such as ".rewards.0.key". Counts all values of the
// tree, in the same order as WithWrongKind.
std::optional<std::string> PathOf(const Value &value, int &countdown) {
    if (countdown-- == 0)
        return "";
    if (value.IsList()) {
        for (size_t index = 0; index < value.AsList().Count(); ++index)
            if (const auto rest = PathOf(value.AsList()[index], countdown))
                return "." + std::to_string(index) + *rest;
    } else if (value.IsDictionary()) {
        for (const auto &[key, member] : value.AsDictionary())
            if (const auto rest = PathOf(member, countdown))
                return "." + std::string(key) + *rest;
    }
    return std::nullopt;
}

// Narrows suspects that fail together down to the one that fails alone. If it takes several, returns all that are left.
template <typename T, typename F>
std::vector<T> Narrow(std::vector<T> suspects, F &&fails) {
    while (suspects.size() > 1) {
        const auto middle = suspects.begin() + ptrdiff_t(suspects.size() / 2);
        std::vector<T> first(suspects.begin(), middle);
        std::vector<T> second(middle, suspects.end());
        if (fails(first))
            suspects = std::move(first);
        else if (fails(second))
            suspects = std::move(second);
        else
            break;
    }
    return suspects;
}

TEST(NarrowTest, TheCauseIsFoundAmongMany) {
    const std::vector<int> all = {1, 2, 3, 4, 5, 6, 7};
    for (const int cause : all) {
        const auto fails = [&](const std::vector<int> &some) { return std::ranges::count(some, cause) > 0; };
        EXPECT_THAT(Narrow(all, fails), testing::ElementsAre(cause));
    }
    const auto failsByTwo = [](const std::vector<int> &some) {
        return std::ranges::count(some, 4) + std::ranges::count(some, 6) == 2;
    };
    EXPECT_THAT(Narrow(all, failsByTwo), testing::ElementsAre(4, 5, 6, 7));
}

using WholeConfigurationTest = GameTest;

TEST_F(WholeConfigurationTest, EveryRootHasItsHandlerAndEveryKeyItsReader) {
    std::set<std::string, std::less<>> handled;
    for (const auto &handler :
         Services::Container().GetServiceConfigurationObject<ConfigService, ConfigService::Config>()->Roots)
        EXPECT_TRUE(handled.insert(handler->RootKey()).second) << handler->RootKey() << " is listed twice";
    for (const Type *type : Type::AllDerivedFrom(Type::Of<ConfigRootHandlerBase>())) {
        if (type->CanCreate()) {
            const Type &root = Owned<ConfigRootHandlerBase>(type->New<ConfigRootHandlerBase>())->RootType();
            EXPECT_TRUE(handled.contains(AbstractConfigRoot::GetDefaultKey(root).value_or("")))
                << type->FullName() << " is in no lists/configRoots";
        }
    }

    for (const Dictionary &roots : {BaseRoots(), SeededRoots(), FurtherKeys()}) {
        ASSERT_FALSE(roots.IsEmpty());
        for (const auto &[key, value] : roots)
            EXPECT_TRUE(handled.contains(key)) << "No root is called " << key;
        const ConfigKeyWatch watch;
        ServiceRef<ConfigRootCache>()->Update(roots, {});
        for (const auto &slip : watch.UnaskedKeys(roots))
            ADD_FAILURE() << slip.PathText() << ": " << slip.problem;
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }
}

// One run of the game, whose errors are ignored.
struct ComplainingGame : GameTest {
    ~ComplainingGame() override { TakeErrors(); }
    void TestBody() override {}
};

// A value in a configuration root, by the number that WithWrongKind takes. The values within it have the numbers after
// `index` and before `end`.
struct PlaceOfValue {
    int index, end;
    // Whether damage to this value makes the game report an error. The game may then skip the rest of the configuration
    // root, so no other value in that root is damaged at the same time.
    bool isReported;
};

// Whether the entries seem to be of one kind, so that it is enough to damage one of them. They do if their keys are
// numbers, or if they are trees that share keys.
bool AreAlike(const Dictionary &entries) {
    Dictionary first = nullptr;
    for (const auto &[key, entry] : entries) {
        if (TryParse<int32_t>(key))
            continue;
        if (!entry.IsDictionary())
            return false;
        const Dictionary tree = entry.AsDictionary();
        if (tree.IsEmpty())
            continue;
        if (!first)
            first = tree;
        else if (std::ranges::none_of(tree, [&](const auto &member) { return first.Has(member.key); }))
            return false;
    }
    return entries.Count() > 1;
}

// Chooses the values to damage: one for each key, and only one for entries that are alike.
class PlaceFinder {
public:
    explicit PlaceFinder(const Value &root) { Add(root, ""); }

    // The number of all values in the tree, even those that `places` leaves out.
    int count = 0;
    std::vector<PlaceOfValue> places;

private:
    void Add(const Value &value, const std::string &kind) {
        const PlaceOfValue own{.index = count++, .end = 0, .isReported = false};
        const size_t place = places.size();
        const bool isNew = kinds.insert(kind).second;
        if (isNew)
            places.push_back(own);
        if (value.IsList()) {
            for (const Value &item : value.AsList())
                Add(item, kind + ".*");
        } else if (value.IsDictionary()) {
            const bool areAlike = AreAlike(value.AsDictionary());
            for (const auto &[key, member] : value.AsDictionary())
                Add(member, kind + "." + (areAlike ? "*" : std::string(key)));
        }
        if (isNew)
            places[place].end = count;
    }

    std::set<std::string> kinds;
};

// Whether two objects that were built in the same way hold the same data, also in all that they point to. Equal objects
// may still count as different, such as by unused bytes after a short text.
bool HoldTheSame(const void *one, const void *other) {
    using Words = std::pair<const char *, const char *>;
    std::vector<Words> blocks = {{static_cast<const char *>(one), static_cast<const char *>(other)}};
    // Pairs of differing words that may point into the middle of heap blocks. The objects are equal only if each pair
    // points to the same offset in two compared blocks.
    std::vector<Words> others;
    std::map<const char *, const char *> compared;
    while (!blocks.empty()) {
        const auto [first, second] = blocks.back();
        blocks.pop_back();
        if (!compared.emplace(first, second).second)
            continue;
        const size_t size = __sanitizer_get_allocated_size(first);
        if (size != __sanitizer_get_allocated_size(second))
            return false;
        for (size_t offset = 0; offset < size; offset += sizeof(char *)) {
            Words words;
            std::memcpy(&words.first, first + offset, std::min(sizeof(char *), size - offset));
            std::memcpy(&words.second, second + offset, std::min(sizeof(char *), size - offset));
            if (words.first != words.second)
                (__sanitizer_get_ownership(words.first) && __sanitizer_get_ownership(words.second) ? blocks : others)
                    .push_back(words);
        }
    }
    return std::ranges::all_of(others, [&](const Words &words) {
        const auto next = compared.upper_bound(words.first);
        if (next == compared.begin())
            return false;
        const auto [first, second] = *std::prev(next);
        // A pointer may also point to the end of a heap block, as the end pointer of a full vector does.
        return words.first <= first + __sanitizer_get_allocated_size(first) &&
               words.first - first == words.second - second;
    });
}

// Takes from `places` the values to damage in the next start of the game. One that isReported is damaged alone, as the
// game may then skip the rest of the root.
std::vector<int> TakeForOneStart(std::vector<PlaceOfValue> &places, int countInRoot) {
    std::vector<int> taken;
    int next = 0;
    std::erase_if(places, [&](const PlaceOfValue &place) {
        const bool fits = taken.empty() || (next != INT_MAX && !place.isReported && place.index >= next);
        if (fits) {
            taken.push_back(place.index);
            next = place.isReported ? INT_MAX : std::max(place.end, place.index + countInRoot / 10);
        }
        return fits;
    });
    return taken;
}

// The test starts the game many times. It is split into this many parts, which can run side by side.
constexpr int sharesOfStarts = 2;
struct DamagedConfigurationTest : testing::TestWithParam<int> {
    struct Root {
        Value sound;
        int count;
        std::vector<PlaceOfValue> open;
    };
    // Reads each damaged root by itself.
    struct ReadingGame : ComplainingGame {
        bool IsReported(ConfigRootHandlerBase &handler, const Dictionary &sound, const Value &damaged) {
            handler.UpdateRoot(sound);
            TakeErrors();
            try {
                handler.UpdateRoot(Dictionary{{handler.RootKey(), damaged}});
            } catch (const Error &) {
                return true;
            }
            return !TakeErrors().empty();
        }
        // Reads the value into a new root. After an error, returns the root with what was read before it.
        static std::shared_ptr<AbstractConfigRoot> Read(const Type &type, const Value &value) {
            std::shared_ptr<AbstractConfigRoot> root(type.New<AbstractConfigRoot>());
            try {
                root->FromObject(value);
            } catch (const Error &) {
                // Ignores the error. What was read before it stays.
            }
            return root;
        }
        // Finds the values in each root that are worth damaging. Skips a value whose damage has no effect on what is
        // read, or the same effect as that of an earlier value.
        std::map<std::string, Root> FindPlaces(const Dictionary &roots) {
            std::map<std::string, Root> found;
            for (const auto &handler :
                 Services::Container().GetServiceConfigurationObject<ConfigService, ConfigService::Config>()->Roots) {
                const Value *sound = roots.Find(handler->RootKey());
                if (!sound)
                    continue;
                Root &root = found[handler->RootKey()];
                root.sound = *sound;
                PlaceFinder finder(*sound);
                root.open = std::move(finder.places);
                root.count = finder.count;
                std::vector<std::shared_ptr<AbstractConfigRoot>> different = {Read(handler->RootType(), *sound)};
                std::erase_if(root.open, [&](PlaceOfValue &place) {
                    int countdown = place.index;
                    const Value damaged = WithWrongKind(*sound, countdown);
                    place.isReported = IsReported(*handler, roots, damaged);
                    const auto read = Read(handler->RootType(), damaged);
                    const bool isKnown = std::ranges::any_of(different, [&](const auto &other) {
                        return HoldTheSame(dynamic_cast<void *>(read.get()), dynamic_cast<void *>(other.get()));
                    });
                    if (!isKnown)
                        different.push_back(read);
                    return isKnown;
                });
                TakeErrors();
            }
            return found;
        }
    };
    struct Damage {
        std::string root;
        int place;
    };

    ~DamagedConfigurationTest() override { std::filesystem::remove_all(content); }

    // Whether the game comes to the map with all this damage.
    bool Starts(const std::map<std::string, Root> &roots, const std::vector<Damage> &damages) {
        const Dictionary damaged;
        for (const auto &[key, root] : roots)
            damaged.Set(key, root.sound);
        // Backwards, so that a replaced value moves none of the places that are still to come.
        for (const auto &[key, place] : std::views::reverse(damages)) {
            int countdown = place;
            damaged.Set(key, WithWrongKind(damaged[key], countdown));
        }
        for (const auto &[key, value] : damaged)
            WriteFile(content / "zzz/roots" / (std::string(key) + ".json"), Json::Stringify(value));
        ContentLoader::SetFolder(content);
        const ComplainingGame game;
        const auto textOf = [](const Value &tree) { return Json::Stringify(Json::WithSortedKeys(tree)); };
        for (const auto &[key, place] : damages)
            EXPECT_EQ(textOf(Require(Services::Config()->CurrentConfig().Find(key))), textOf(damaged[key]));
        return ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE);
    }

private:
    static std::filesystem::path CopyOfContent() {
        const auto copy = std::filesystem::path(testing::TempDir()) / "damaged-content";
        std::filesystem::copy("content", copy, std::filesystem::copy_options::recursive);
        return copy;
    }
    const std::filesystem::path content = CopyOfContent();
};
INSTANTIATE_TEST_SUITE_P(Shares, DamagedConfigurationTest, testing::Range(0, sharesOfStarts));

// Each root is read by itself. So one start of the game can test damage in all of them.
TEST_P(DamagedConfigurationTest, TheGameStartsWithAValueOfTheWrongKindUnderAnyKey) {
    const Dictionary sound = BaseRoots();
    AddMissingKeys(sound, SeededRoots());
    AddMissingKeys(sound, FurtherKeys());
    std::map<std::string, Root> roots = ReadingGame().FindPlaces(sound);
    EXPECT_EQ(roots.size(), sound.Count());

    for (int round = 0; !HasFailure(); ++round) {
        std::vector<Damage> damages;
        for (auto &[key, root] : roots)
            for (const int place : TakeForOneStart(root.open, root.count))
                damages.push_back({key, place});
        if (damages.empty())
            break;
        if (round % sharesOfStarts != GetParam() || Starts(roots, damages))
            continue;
        for (auto [key, place] : Narrow(damages, [&](const auto &some) { return !Starts(roots, some); }))
            ADD_FAILURE() << "The game doesn't start with a value of the wrong kind under " << key
                          << PathOf(roots.at(key).sound, place).value_or("");
    }
}

// Plays a level while settings that help the player are damaged. The parameter is the level's number: after level 60,
// cascades have other settings.
struct DamagedHelpTest : GameTest, testing::WithParamInterface<int32_t> {
    // Makes the game read the undamaged value of each key in `damaged`, then the damaged one. Bypasses ConfigRootCache,
    // which would spend most of the test's time on logging stack traces.
    static void Configure(const Dictionary &sound, const Dictionary &damaged) {
        for (const auto &handler :
             Services::Container().GetServiceConfigurationObject<ConfigService, ConfigService::Config>()->Roots) {
            if (!damaged.Find(handler->RootKey()))
                continue;
            handler->UpdateRoot(sound);
            try {
                handler->UpdateRoot(damaged);
            } catch (const Error &) {
                // Ignores the error. What was read before it stays.
            }
        }
    }
    // Makes a random move with three moves left, as some help is only given near the end.
    static void ChooseLateMove(MatchGame::Simulator &rules) {
        rules.SetCurrentMoveCount(3);
        MatchGame::SimplePlayer player(MatchGame::SimplePlayer::Random, 1);
        player.Make(Require(player.ChooseMove(rules)), rules);
    }
    void MoveOnNewlyTunedBoard() {
        MatchGame::LevelSimulator level(*MatchGame::LevelNumbered(GetParam()),
                                        {.moveCount = 20, .tuningData = TuningForLosingPlayer(GetParam())});
        ChooseLateMove(*level.CurrentBoard()->simulator);
        EXPECT_TRUE(level.CurrentBoard()->simulator->Resolve("Test"));
    }
    void MoveOnShownBoard() {
        for (MatchGame::BlockGoal &goal : Board().GetSimulator().GetBlockGoalSet()->Goals())
            goal.count = 50;
        Moves().SetValue(3);
        ChooseLateMove(Board().GetSimulator());
        bool isOver = false;
        Board().Resolve("Test", [&](bool) { isOver = true; });
        for (int frame = 0; frame < 200 && !isOver; ++frame)
            StepSeconds(0.3);
        EXPECT_TRUE(isOver && Moves().GetValue() == 2);
    }
};
INSTANTIATE_TEST_SUITE_P(Levels, DamagedHelpTest, testing::Values(20, 61));

TEST_P(DamagedHelpTest, TheLevelPlaysOnWithAValueOfTheWrongKindUnderAnyKey) {
    const Dictionary roots = BaseRoots();
    AddMissingKeys(roots, SeededRoots());
    Player().SetUnlockedLevel(GetParam());
    Play();
    for (int round = 0; !HasFailure(); ++round) {
        const Dictionary damaged;
        for (const char *key : {"everyoneHardDeltaV2", "dynamicColorWeightsV2", "cascadesGeneratorV3",
                                "cascadesGeneratorV2", "suggestedBooster", "smartPlayerReinforcement"}) {
            int countdown = round;
            const Value value = WithWrongKind(Require(roots.Find(key)), countdown);
            if (countdown < 0)
                damaged.Set(key, value);
        }
        if (damaged.IsEmpty())
            break;
        SCOPED_TRACE(Json::Stringify(damaged));
        Configure(roots, damaged);

        MoveOnNewlyTunedBoard();
        MoveOnShownBoard();
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }
}

}
}
