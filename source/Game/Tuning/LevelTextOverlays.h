#pragma once

#include "Game/Debug/ILevelTools.h"

#include "Hostside/Scene/Component.h"

#include <optional>
#include <string>
#include <vector>

namespace Hostside {
class Label;
}

namespace MatchGame {
class ILevelManager;
class MechanicDefinition;
class ResolveEnd;
}

namespace Tarrowby {

class Accelerator;

// A text over the level that is played, which is updated after each turn.
class LevelTextOverlay : public Component {
public:
    static void Describe(TypeDescription<LevelTextOverlay> type);

protected:
    void OnCreated() override;

    virtual bool IsSwitchedOn() const = 0;
    // Nullopt leaves the text as it is.
    virtual std::optional<std::string> Details(MatchGame::ILevelManager &level) const = 0;
    // Whether switching the text on or off in the debug menu already affects the running level.
    virtual bool FollowsTheSwitch() const { return true; }

    MatchGame::ILevelManager *Level() const;

private:
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete();
    void OnDebugMenuClose();
    void OnResolveEnd(MatchGame::ResolveEnd &command) { UpdateDetails(); }
    void UpdateDetails();

    Ref<SceneObject> canvas;
    Ref<Label> text;
    bool hasLevel = false;
};

// Shows why the level has so many moves, and what its rules do to help or hinder.
class BoardTuningOverlay final : public LevelTextOverlay, public IBoardTuningOverlay {
public:
    static void Describe(TypeDescription<BoardTuningOverlay> type);

protected:
    bool IsSwitchedOn() const override { return ENABLED(); }
    std::optional<std::string> Details(MatchGame::ILevelManager &level) const override;

private:
    std::vector<Ref<MatchGame::MechanicDefinition>> mechanics;
};

// Shows how the time was sped up in the last turn.
class AcceleratorDebugOverlay final : public LevelTextOverlay {
public:
    static bool &ENABLED();

    static void Describe(TypeDescription<AcceleratorDebugOverlay> type);

protected:
    bool IsSwitchedOn() const override { return ENABLED(); }
    std::optional<std::string> Details(MatchGame::ILevelManager &level) const override;
    bool FollowsTheSwitch() const override { return FindAccelerator() != nullptr; }

private:
    Accelerator *FindAccelerator() const;
};

}
