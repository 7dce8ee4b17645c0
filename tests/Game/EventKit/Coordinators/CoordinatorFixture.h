#pragma once

#include "Game/Player/PlayerFixture.h"

#include "Game/EventKit/IEventTraits.h"
#include "Game/Levels/LevelDataPayload.h"

#include "Foundation/Json.h"

namespace Tarrowby {

// The saved state of an event.
struct EventState : Target, IHasStateData {
    using IHasStateData::GetStateData;
    Value GetStateData(std::string_view name, const Value &defaultValue) const override {
        const Value *found = values.Find(name);
        return found && !found->IsNull() ? *found : defaultValue;
    }
    void SetStateData(std::string_view name, const Value &value) override { values.Set(name, value); }

    Dictionary values;
};

// Plays levels without a board, by dispatching their events. The player has unlocked level 5.
struct ProgressTest : PlayerTest {
    ProgressTest() {
        Norvex::Services::Container().BindInstance<ILevelDataPayload>(
            std::make_shared<LevelDataPayload>(LevelDataPayload::Config{}, Player()));
        Get<ILevelProgressionManager>().SetUnlockedLevel(5);
        Choose(5);
    }

    static void Choose(int32_t level) { Norvex::ServiceRef<ILevelDataPayload>()->SetCurrentLevel(level); }
    void Begin() {
        const int32_t newest = Get<ILevelProgressionManager>().UnlockedLevel();
        Choose(newest);
        Load(newest);
    }
    template <typename Event>
    static void End() {
        Norvex::Services::Event()->Dispatch<Event>();
        Norvex::Services::Event()->Dispatch<MatchGame::LevelUnloadComplete>();
    }
    // Plays a level for each letter: W wins the newest level, L loses it, Q quits it at once, and R wins an old level.
    void Play(std::string_view results) {
        for (const char result : results) {
            const int32_t level = result == 'R' ? 2 : Get<ILevelProgressionManager>().UnlockedLevel();
            Choose(level);
            if (result == 'L')
                Lose(level);
            else if (result != 'Q')
                Win(level, 1, 100);
            else {
                Load(level);
                End<MatchGame::LevelQuitEvent>();
            }
        }
    }

    // Creates an object from the text of a content file.
    template <typename T>
    T &Author(const std::string &text) {
        const std::string folder = "authored" + ToText(++authored);
        ContentLoader::Current().Mount(folder, {{"Asset.json", text}});
        return *ContentLoader::Current().Load<T>(folder + "/Asset");
    }

private:
    int authored = 0;
};

}
