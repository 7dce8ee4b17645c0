#pragma once

#include "Game/Map/Island/IslandDefault.h"
#include "Game/Player/ILevelProgression.h"

namespace Tarrowby {

// The island of the rainbow run: a ring of buttons that the player goes round again and again. Only the newest level
// can be tapped. The island can be neither dragged nor zoomed.
class IslandRainbowRun final : public IslandDefault {
public:
    int32_t Type() const override { return WorldType::RAINBOW_RUN; }
    std::string DisplayName() const override;
    std::string MapAssetBundlePrefix() const override { return "maprainbowrun"; }

    static constexpr int32_t GetRotationIndex(int32_t size, int32_t index, int32_t offset) {
        return (index + 2 * size) % size - offset;
    }

    // The first time, a popup greets the player.
    Routine EnterFlow() override;
    using IslandDefault::IslandZoomToPosition;
    // Ignores the usual limits for the map.
    Routine IslandZoomToPosition(Vector3 zoomLocation, float zoomScale, TimeSpan duration) override;

    static void Describe(TypeDescription<IslandRainbowRun> type);

protected:
    void OnCreated() override;
    // Gives the buttons the levels around the newest one. As the player gets on, only the button with the lowest level
    // changes: it gets the next new one.
    void PopulateLevelLists() override;
    void PlaceIslandObjects() override;
    void PlaceLandingPad() override {}
    Routine AddUserDataToIslandObjects() override;
    void OnPreWinLevel(MatchGame::LevelPreWinEvent &event) override;

    bool CanDrag() const override { return false; }
    bool CanZoom() const override { return false; }

private:
    void ShowIntroPopup() const;

    // The tutorial that is marked as completed when the player has been greeted.
    std::string introTutorialName = "RainbowRunStartPopupTutorial";
};

}
