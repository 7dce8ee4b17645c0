/*
 * Plays random rounds in which the game's state changes while the backend fails, stops or is wiped
 * and the client is killed and launched again. After a kill, the diary must be at least as long as
 * when it was last saved. At the end the backend gets time to recover, and then both sides must
 * hold the same state with an unbroken diary. The choices come from one generator seeded with the
 * test's parameter, and time passes in steps made by `Play`.
 */
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/FileStoreV3.h"
#include "Foundation/Files.h"
#include "GameServices/Client.h"
#include "GameServices/ClientFixture.h"
#include "Hostside/Frames/SteppedTime.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"

#include <random>

namespace Norvex {

namespace {

using StandIns::Fault;

// Uses the same client as the game. Each change adds the next number to the list `diary`, so that a lost one shows.
class SyncTortureTest : public GSClientTest, public testing::WithParamInterface<int> {
protected:
    using Files = std::map<std::filesystem::path, std::string>;

    SyncTortureTest() {
        Services::Container().BindInstance(std::make_shared<AsyncService>());
        Use("gs.store.Store", "Norvex.State.FileStoreV3");
        Use("gs.persist.Persistence", "Norvex.State.StorePersistenceV3");
        descriptor.Set("sm", Tree("{commitOnFlush: true}"));
        descriptor.Set("state0", Tree("{diary: [], things: {}}"));
    }

    // Gives 0 to count - 1, so count must be above zero. The unsigned remainder can't be negative.
    int Draw(int count) { return int(random() % unsigned(count)); }
    void Play(int frames, double seconds) {
        for (int i = 0; i < frames; ++i)
            time.Step(TimeSpan::FromSeconds(seconds));
    }
    void Launch() {
        gs::GS::Init(descriptor, [] { gs::GS::Api().Update(); });
        Play(2, 0.02);
    }

    // Fetched anew at each call, because `Kill` resets the API. `Change` adds to the returned list
    // and relies on it being the state's own.
    static List Diary() { return gs::GS::Api().State()["diary"].AsList(); }
    void Change() {
        const Dictionary things = gs::GS::Api().State()["things"].AsDictionary();
        // Removes the thing if it exists and sets it otherwise, so that deletions have to be
        // synchronized as well as new values.
        if (const std::string thing = "t" + ToText(Draw(5)); !things.Remove(thing))
            things.Set(thing, Draw(100));
        // The list's length is the next number: after 0, 1, 2 comes 3. Entry i is therefore i
        // unless a change was lost, doubled or moved.
        Diary().Add(Diary().Count());
        gs::GS::Api().Update();
    }

    Files ReadStore() const {
        Files files;
        for (const auto &file : std::filesystem::directory_iterator(store))
            files[file.path()] = ReadFile(file.path());
        return files;
    }
    // Simulates a kill during a frame that may write files: some files are already new, the rest still old.
    void Kill() {
        Files left = ReadStore();
        Play(1, 0.02);
        const Files newer = ReadStore();
        // With three files, 0 to 3 of them are taken from the newer state, in the order of their
        // paths. 0 is a kill before the first write, 3 one after the last.
        std::for_each_n(newer.begin(), Draw(int(newer.size()) + 1),
                        [&](auto &file) { left[file.first] = file.second; });
        // Resets the client before the folder is emptied, so that files it might still write don't
        // mix with those put back.
        gs::GS::Reset();
        remove_all(store);
        for (const auto &[path, content] : left)
            WriteFile(path, content);
    }

    std::mt19937 random{unsigned(GetParam())};
    SteppedTime time{clock.UtcNow()};
    const std::filesystem::path store = FileStoreV3::FolderIn(Folders::PersistentData());
};

}

TEST_P(SyncTortureTest, BothSidesEndWithTheSameStateAndNoSavedChangeIsLost) {
    const Fault faults[] = {Fault::Status(503),
                            Fault::Status(403),
                            Fault::Malformed(),
                            Fault::Silent(),
                            Fault::CutOff(),
                            Fault::Lost(),
                            Fault::Slow(TimeSpan::FromSeconds(2)),
                            Fault::Slow(TimeSpan::FromSeconds(7))};
    Launch();
    for (int round = 0; round < 150; ++round) {
        // Plays at least three frames, so that all changes are saved to disk.
        Play(3 + Draw(3), Draw(4) == 0 ? 6 : 0.15);
        // Counted before the change below, which may be lost if the kill comes in the same round.
        const size_t saved = Diary().Count();
        if (Draw(2) == 0)
            Change();
        // Of 20 draws, 3 add a fault, 4 kill, 1 wipes and 1 stops the backend. The other 11 start
        // it if it is stopped, so an outage lasts about two rounds.
        const int event = Draw(20);
        if (event < 3) {
            backend.AddFault("/gs/", faults[Draw(std::size(faults))]);
        } else if (event < 7) {
            Kill();
            Launch();
            ASSERT_GE(Diary().Count(), saved) << "round " << round;
        } else if (event == 7) {
            backend.Wipe();
        } else if (event == 8) {
            backend.Stop();
        } else if (!backend.IsRunning()) {
            backend.Start();
        }
    }

    backend.ClearFaults();
    if (!backend.IsRunning())
        backend.Start();
    // The client only notices a wiped backend when it sends a request.
    Change();
    Play(340, 1);
    const Dictionary held = backend.Steer<StandIns::PlayerStates>()->Tree(gs::GS::Api().ClientId().value());
    // The two sides may keep their keys in different orders, so they are sorted before comparing.
    EXPECT_EQ(Json::Stringify(Json::WithSortedKeys(held)),
              Json::Stringify(Json::WithSortedKeys(gs::GS::Api().State())));
    // Both sides could agree on a state that lacks a change, so the diary is checked on its own.
    for (size_t i = 0; i < Diary().Count(); ++i)
        ASSERT_EQ(Convert<size_t>(Diary()[i]), i);
}

// The end of the range is excluded, so the seeds are 1 and 2.
INSTANTIATE_TEST_SUITE_P(Seeds, SyncTortureTest, testing::Range(1, 3));

}
