#pragma once

#include "Engine/UI/Motion/TweenViews.h"
#include "SecondEngine/Core/AssetMap.h"
#include "SecondEngine/Matching/MatchCombo.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Norvex {
class SoundDefinition;
class VibrationDefinition;
}
namespace PuzzleGame {
struct Match;
}

// Effects, sounds and vibrations for boards of the second engine. Level templates wire these components to the events
// of the board's rules.
namespace Tarrowby {

class AbstractEffect : public DataAsset {
public:
    Ref<Norvex::SoundDefinition> sound;

    // The view for the colour of this index, or null.
    virtual Ref<Norvex::View> GetEffectView(int32_t index) const = 0;

    static void Describe(TypeDescription<AbstractEffect> type);
};

// Has the same view for all colours.
class Effect final : public AbstractEffect {
public:
    Ref<Norvex::View> effectView;

    Ref<Norvex::View> GetEffectView(int32_t) const override { return effectView; }

    static void Describe(TypeDescription<Effect> type);
};

class ColorEffect final : public AbstractEffect {
public:
    std::vector<Ref<Norvex::View>> effectViews;

    Ref<Norvex::View> GetEffectView(int32_t index) const override;

    static void Describe(TypeDescription<ColorEffect> type);
};

// Blocks with effectTrait break with this effect instead of their own.
class BreakEffectBridge final : public Component {
public:
    void OnBreak(const PuzzleGame::Block &block);
    static void PlayEffect(const AbstractEffect &effect, const Vector3Int &cell, int32_t color, Transform *parent);

    static void Describe(TypeDescription<BreakEffectBridge> type);

private:
    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<PuzzleGame::Trait> colorTrait, effectTrait, suppressBreaker;
    Ref<AbstractEffect> effect;
};

// Shows the combination of two specials that were swapped.
class ComboBridge final : public Component {
public:
    void OnCombo(const PuzzleGame::Block::Combo &combo);

    static void Describe(TypeDescription<ComboBridge> type);

private:
    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<PuzzleGame::Trait> color;
    PuzzleGame::AssetMap<PuzzleGame::MatchCombo, Ref<AbstractEffect>> effects;
};

// Shows how a special that a seeker carries along breaks at its destination.
class SeekerComboBridge final : public Component {
public:
    void OnDelayedCombo(const Vector3Int &cell, const PuzzleGame::Block::Combo &combo, PuzzleGame::Fix64 delay);

    static void Describe(TypeDescription<SeekerComboBridge> type);

private:
    static Routine ShowLater(Ref<Norvex::View> view, float seconds);

    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<PuzzleGame::Trait> seeker;
};

// Marks the cell that the player has chosen first.
class CellMark final : public Component {
public:
    void Set(const Vector3Int &cell);
    void Clear() { mark->SetActive(false); }

    static void Describe(TypeDescription<CellMark> type);

private:
    Ref<SceneObject> mark;
};

class ViewDisplayer : public Component {
public:
    void ShowView() { ShowView(view); }
    virtual void ShowView(const Ref<Norvex::View> &prototype);

    static void Describe(TypeDescription<ViewDisplayer> type);

protected:
    Ref<Norvex::View> view;
};

// Shows a view on the board, at the view's own position or a given one.
class ViewOnBoardDisplayer final : public ViewDisplayer {
public:
    using ViewDisplayer::ShowView;
    void ShowView(const Ref<Norvex::View> &prototype) override;
    void ShowView(const Vector3 &position) { ShowView(view, position); }
    void ShowView(const Ref<Norvex::View> &prototype, const Vector3 &position);

    static void Describe(TypeDescription<ViewOnBoardDisplayer> type);

private:
    Ref<Transform> board;
    Vector3 offset;
};

// Shows effects by the kind of the block, or by its kind and colour.
class BreakerEffectDisplayer final : public Component {
public:
    void ShowView(const PuzzleGame::Block &block);

    static void Describe(TypeDescription<BreakerEffectDisplayer> type);

private:
    Ref<Norvex::View> PrototypeFor(const PuzzleGame::Block &block) const;

    Ref<Transform> board;
    Vector3 offset;
    Ref<PuzzleGame::Trait> colorTrait;
    PuzzleGame::AssetMap<PuzzleGame::BlockDefinition, Ref<Norvex::View>> blockViewPrototypes;
    PuzzleGame::AssetMap<PuzzleGame::BlockDefinition, std::vector<Ref<Norvex::View>>> colorBlockViewPrototypes;
};

// Shows a view that reaches from one point of the board to another.
class TendrilOnBoardDisplayer final : public Component {
public:
    void ShowView(const Vector3 &origin, const Vector3 &destination, int32_t index);
    void ShowView(const Ref<Norvex::TweenView> &prototype, const Vector3 &origin, const Vector3 &destination);

    static void Describe(TypeDescription<TendrilOnBoardDisplayer> type);

private:
    std::vector<Ref<Norvex::TweenView>> tweenView;
    Ref<Transform> board;
    Vector3 originOffset;
    // In seconds.
    float duration = 1;
};

class VibrateProvider final : public Component {
public:
    void OnMatch(const PuzzleGame::Match &match);
    void OnBlockBreak(const PuzzleGame::Block &block);
    void OnCombo(const PuzzleGame::Block::Combo &combo);
    void OnTraitBreak(const Ref<PuzzleGame::Trait> &trait, int32_t delay);

    static void Describe(TypeDescription<VibrateProvider> type);

private:
    using Vibration = Ref<Norvex::VibrationDefinition>;
    static Routine VibrateLater(Vibration vibration, int32_t milliseconds);

    Vibration defaultMatchVibrate, defaultBreakVibrate, defaultComboVibrate;
    PuzzleGame::AssetMap<PuzzleGame::BlockDefinition, Vibration> blockBreakVibrates;
    PuzzleGame::AssetMap<PuzzleGame::MatchCombo, Vibration> comboVibrates;
    PuzzleGame::AssetMap<PuzzleGame::Trait, Vibration> traitBreakVibrates;
};

}
