#pragma once

#include "Game/Map/Island/BaseIsland.h"

#include "Foundation/Time.h"

namespace Hostside {
class Material;
}

namespace Tarrowby {

class IslandLevels;
class IslandObject;
class LevelButton;

// An island with a button for each level. The camera stands still: to pan and zoom, the island moves and grows, so that
// its target position lies in the middle of the view. Positions are counted from the middle of the island's picture, in
// units of a hundred pixels.
class BaseLevelIsland : public BaseIsland {
public:
    Routine Load(int32_t theId) override;
    // Gives all objects on the island back to the factory.
    virtual void Clean();

    // The levels on the loaded island, in the order of the layout's places.
    virtual const std::vector<int32_t> &LevelNumbers() const { return levelNumbers; }
    virtual int32_t UnlockedLevel() const;
    const std::vector<Ref<LevelButton>> &Buttons() const { return buttonList; }
    // Turns fractions of the island's picture, counted from its upper left corner, into a position on the island.
    Vector3 CalculateMapPosition(float x, float y, float z) const;

    // --- Pan and zoom. Returns null for a level without a button, or a speed of 0. Speeds are in units a second. ---

    Routine IslandPanToLevelPip(int32_t levelIndex, float seconds);
    Routine IslandPanToLevelPipSpeed(int32_t levelIndex, float speed);
    Routine IslandZoomToPosition(Vector3 position, float zoomScale, float speed);
    virtual Routine IslandZoomToPosition(Vector3 position, float zoomScale, TimeSpan duration);
    // Moves the island to its target position and scale. If frame is true, it gets the scale at which all of it is
    // seen.
    virtual void RepositionIsland(bool withLimits, bool frame, float scaleOffset);
    void RecalculateDefaults();

    float IslandScale() const { return islandScale; }
    // The limit for the current orientation of the screen.
    float minIslandScale() const;
    void SetMinIslandScale(float value);
    float maxIslandScale() const;
    void SetMaxIslandScale(float value);

    // Gives the island a blurred material, which decides how soft and pale it gets. The arguments are ignored.
    virtual void SetBlurOn(float factor, Color color);
    virtual void SetBlurOff();

    static void Describe(TypeDescription<BaseLevelIsland> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

    Routine LoadAssets() override;
    virtual Routine LoadLevels();
    void PostProcessLayoutData() override { PopulateLevelLists(); }
    virtual void PopulateLevelLists();

    virtual void PlaceIslandObjects();
    virtual void PlaceButtons();
    virtual Routine AddUserDataToIslandObjects();
    // Creates a button with the factory; null if that fails.
    IslandObject *CreateButton(int32_t level, const MapPlaceholder &place, float angle, float scale);
    // Adds the button to buttonList and islandPath, locked.
    void AddButton(LevelButton &button, int32_t level);
    // The first button with this level, or null.
    LevelButton *FindButton(int32_t level) const;
    // Creates an inactive copy as a child of the island.
    SceneObject *AllocateMapTemplateObject(SceneObject &prototype);

    virtual void OnEnteringLevel() { OnEnteringLevel(false); }
    virtual void OnEnteringLevel(bool refresh);
    virtual void OnOrientationChange();
    virtual void OnResolutionChange() { RepositionIsland(false, false, 1); }
    // Whether the configuration wants this island seen whole at all times.
    bool FramesAll() const;

    // All level buttons, in the order in which they were placed. islandPath also has the objects between them.
    std::vector<Ref<LevelButton>> buttonList;
    std::vector<Ref<IslandObject>> islandPath;
    Ref<IslandLevels> islandLevels;

    Vector3 islandTargetPosition;
    float islandTargetScale = 0;
    float islandScale = 0;
    float islandScaleZoomedOut = 0.0015f;
    bool isInLevel = false;
    float deltaPosLimit = 1.5f;
    // How far the island was last moved from the middle of the view.
    Vector3 islandPositionDelta;

private:
    LevelButton *ButtonAt(int32_t levelIndex) const;
    void CarryScaleOver();
    void UseCopyOf(Material *material);

    Ref<Material> defaultMat;
    Ref<Material> blurMat;
};

}
