/*
 * Lets tests enter the island map, play a level and come back, one step at a time. The constructor
 * counts the MapReady events, and AwaitMap steps frames until that count rises; EnterMap, ShowMap
 * and ReturnFromWin all rest on it. The static helpers look up the current island, its buttons and
 * places on the screen, which IsAt then compares.
 */
#pragma once

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/GameFixture.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Map/Objects/LevelButton.h"
#include "Game/Map/Worlds/IslandManager.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

// Shows the map in portrait format. The game's flow is switched off, so the tests themselves tell the map what to do.
class IslandTest : public GameTest {
protected:
    IslandTest() {
        Flow().StateAnimator().SetEnabled(false);
        Turn({1080, 1920});
        Norvex::Services::Event()->AddEventHandler<MapReady>([this] { ++readyMaps; });
    }

    void Turn(const Vector2Int &size) {
        Screen::SetSize(size);
        Step(10);
    }
    void ShowMap(int32_t unlockedLevel) {
        Player().SetUnlockedLevel(unlockedLevel);
        EnterMap();
    }
    void EnterMap(int32_t worldType = WorldType::DEFAULT) {
        Manager().TransitionToIsland(worldType);
        AwaitMap();
    }
    void AwaitMap() {
        // The count is read here, so the event has to arrive during the steps below, exactly once
        // and within 300 frames. A failed assertion leaves only this method, and the caller goes
        // on.
        const int before = readyMaps;
        for (int frame = 0; frame < 300 && readyMaps == before; ++frame)
            Step();
        ASSERT_EQ(readyMaps, before + 1);
    }
    void EnterLevel() {
        Norvex::Services::Event()->Dispatch<PlayLevel>();
        Step(5);
        Norvex::Services::Event()->Dispatch<Tarrowby::LoadLevel>();
        // The board appears some frames after the event, so this waits for its controller, and
        // then a little longer.
        for (int frame = 0; frame < 300 && !Levels().GetBoardController(); ++frame)
            Step();
        Step(5);
    }
    // The player wins the level for the first time, and comes back.
    void ReturnFromWin(int32_t level, bool opensIsland = false) {
        ShowMap(level);
        EnterLevel();
        // The win is announced, not played: the event alone tells the map what has changed.
        MatchGame::LevelPreWinEvent win;
        win.levelNumber = level;
        win.isLevelingUp = true;
        win.isUnlockingIsland = opensIsland;
        Norvex::Services::Event()->Dispatch(win);
        Norvex::Services::Event()->Dispatch<ExitingLevel>();
        EnterMap();
    }
    // Plays the routine to its end, and returns how many seconds that took.
    double SecondsOf(const Routine &routine) {
        Manager().StartRoutine(routine);
        int frames = 0;
        for (; frames < 600 && !routine.IsOver(); ++frames)
            Step();
        EXPECT_TRUE(routine.IsOver());
        // Counts 60 frames to the second, so 90 frames give 1.5. The loop gives up after 600
        // frames, or ten seconds.
        return frames / 60.0;
    }

    static IslandManager &Manager() { return *Norvex::ServiceRef<IslandManager>(); }
    // The cast throws if the current island is of another type, so this is for the default world.
    static IslandDefault &Island() { return dynamic_cast<IslandDefault &>(*Manager().CurrentIsland()); }
    static IslandCanvasLayoutConfig &Config() { return *Norvex::Services::Config()->Get<IslandCanvasLayoutConfig>(); }
    static bool IsInputBlocked() { return Norvex::Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input); }
    static LevelButton &ButtonOf(int32_t level) {
        for (const Ref<LevelButton> &button : Island().Buttons()) {
            if (button->LevelNum() == level)
                return *button;
        }
        // A reference cannot be empty, so a missing button ends the test here.
        throw MissingReferenceError("No button of level " + ToText(level));
    }
    // In pixels from the middle of the screen.
    static Vector2 PlaceOf(const Component &object) {
        const Camera &camera = *SceneObject::FindWithTag("WorldCamera")->GetComponent<Camera>();
        // On a screen of 1080 by 1920, the point (540, 960) becomes (0, 0).
        return camera.WorldToScreenPoint(object.GetTransform()->Position()).XY() - Vector2(Screen::Size()) / 2;
    }

    int readyMaps = 0;
};

MATCHER_P2(IsAt, x, y, "") {
    *result_listener << "(" << arg.x << ", " << arg.y << ")";
    // Allows for rounding: 12.04 passes for 12, but 12.06 does not.
    return std::abs(arg.x - float(x)) < 0.05f && std::abs(arg.y - float(y)) < 0.05f;
}

}
