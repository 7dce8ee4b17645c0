/*
 * Answers board events with views, sounds and vibrations. Handlers look up a prototype or
 * vibration by trait, block definition, combination or colour index; a failed lookup ends quietly,
 * falls back to a default or, for ColorEffect, logs an error. Views are then instantiated, in most
 * cases under the board or a tile, placed and shown. Delayed effects run in routines that take
 * their data by value, so they need nothing from the event that started them.
 */
#include "Game/Prototypes/BoardEffects.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Prototypes/BreakViews.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/Match.h"

namespace Tarrowby {

using PuzzleGame::Block;
using PuzzleGame::Handlers;

void AbstractEffect::Describe(TypeDescription<AbstractEffect> type) {
    type.Base<DataAsset>().Abstract().Fields<&AbstractEffect::sound>();
}
DESCRIBED_TYPE(AbstractEffect, "Tarrowby.AbstractEffect")
void Effect::Describe(TypeDescription<Effect> type) { type.Base<AbstractEffect>().Fields<&Effect::effectView>(); }
DESCRIBED_TYPE(Effect, "Tarrowby.Effect")
void ColorEffect::Describe(TypeDescription<ColorEffect> type) {
    type.Base<AbstractEffect>().Fields<&ColorEffect::effectViews>();
}
DESCRIBED_TYPE(ColorEffect, "Tarrowby.ColorEffect")
void BreakEffectBridge::Describe(TypeDescription<BreakEffectBridge> type) {
    using Self = BreakEffectBridge;
    type.Base<Component>()
        .Fields<&Self::boardController, &Self::colorTrait, &Self::effectTrait, &Self::suppressBreaker, &Self::effect>()
        .Mark(Handlers<&Self::OnBreak>());
}
DESCRIBED_TYPE(BreakEffectBridge, "Tarrowby.BreakEffectBridge")
void ComboBridge::Describe(TypeDescription<ComboBridge> type) {
    type.Base<Component>().Fields<&ComboBridge::boardController, &ComboBridge::color, &ComboBridge::effects>().Mark(
        Handlers<&ComboBridge::OnCombo>());
}
DESCRIBED_TYPE(ComboBridge, "Tarrowby.ComboBridge")
void SeekerComboBridge::Describe(TypeDescription<SeekerComboBridge> type) {
    type.Base<Component>().Fields<&SeekerComboBridge::boardController, &SeekerComboBridge::seeker>().Mark(
        Handlers<&SeekerComboBridge::OnDelayedCombo>());
}
DESCRIBED_TYPE(SeekerComboBridge, "Tarrowby.SeekerComboBridge")

void CellMark::Describe(TypeDescription<CellMark> type) {
    type.Base<Component>().Fields<&CellMark::mark>().Mark(Handlers<&CellMark::Set, &CellMark::Clear>());
}
DESCRIBED_TYPE(CellMark, "Tarrowby.CellMark")

using Prototype = Ref<Norvex::View>;

void ViewDisplayer::Describe(TypeDescription<ViewDisplayer> type) {
    using Self = ViewDisplayer;
    type.Base<Component>().Fields<&Self::view>().Mark(
        Handlers<static_cast<void (Self::*)(const Prototype &)>(&Self::ShowView),
                 static_cast<void (Self::*)()>(&Self::ShowView)>());
}
DESCRIBED_TYPE(ViewDisplayer, "Tarrowby.ViewDisplayer")
void ViewOnBoardDisplayer::Describe(TypeDescription<ViewOnBoardDisplayer> type) {
    using Self = ViewOnBoardDisplayer;
    // The casts choose among the overloads. The one without parameters is declared in the base,
    // yet it ends up in the override here, because it calls the virtual ShowView with the stored
    // view.
    type.Base<ViewDisplayer>().Fields<&Self::board, &Self::offset>().Mark(
        Handlers<static_cast<void (Self::*)(const Prototype &, const Vector3 &)>(&Self::ShowView),
                 static_cast<void (Self::*)(const Vector3 &)>(&Self::ShowView),
                 static_cast<void (Self::*)(const Prototype &)>(&Self::ShowView),
                 static_cast<void (ViewDisplayer::*)()>(&ViewDisplayer::ShowView)>());
}
DESCRIBED_TYPE(ViewOnBoardDisplayer, "Tarrowby.ViewOnBoardDisplayer")
void BreakerEffectDisplayer::Describe(TypeDescription<BreakerEffectDisplayer> type) {
    using Self = BreakerEffectDisplayer;
    type.Base<Component>()
        .Fields<&Self::board, &Self::offset, &Self::colorTrait, &Self::blockViewPrototypes,
                &Self::colorBlockViewPrototypes>()
        .Mark(Handlers<&Self::ShowView>());
}
DESCRIBED_TYPE(BreakerEffectDisplayer, "Tarrowby.BreakerEffectDisplayer")
void TendrilOnBoardDisplayer::Describe(TypeDescription<TendrilOnBoardDisplayer> type) {
    using Self = TendrilOnBoardDisplayer;
    using Tendril = Ref<Norvex::TweenView>;
    type.Base<Component>().Fields<&Self::tweenView, &Self::board, &Self::originOffset, &Self::duration>().Mark(
        Handlers<static_cast<void (Self::*)(const Vector3 &, const Vector3 &, int32_t)>(&Self::ShowView),
                 static_cast<void (Self::*)(const Tendril &, const Vector3 &, const Vector3 &)>(&Self::ShowView)>());
}
DESCRIBED_TYPE(TendrilOnBoardDisplayer, "Tarrowby.TendrilOnBoardDisplayer")
void VibrateProvider::Describe(TypeDescription<VibrateProvider> type) {
    using Self = VibrateProvider;
    type.Base<Component>()
        .Fields<&Self::defaultMatchVibrate, &Self::defaultBreakVibrate, &Self::defaultComboVibrate,
                &Self::blockBreakVibrates, &Self::comboVibrates, &Self::traitBreakVibrates>()
        .Mark(Handlers<&Self::OnMatch, &Self::OnBlockBreak, &Self::OnCombo, &Self::OnTraitBreak>());
}
DESCRIBED_TYPE(VibrateProvider, "Tarrowby.VibrateProvider")

// --- Effects ---

static void PlaySound(const Ref<Norvex::SoundDefinition> &sound) {
    // A missing service or a missing sound means silence, so callers pass the sound on unchecked.
    if (const Norvex::ServiceRef<Norvex::SoundService> sounds; sounds && sound)
        sounds->PlaySound(sound.Get(), 0.5f);
}

Ref<Norvex::View> ColorEffect::GetEffectView(int32_t index) const {
    // With three views the indexes 0 to 2 are valid, while -1 or 3 logs an error and gives null.
    // An empty entry within the range also gives null, but without a message.
    if (index >= 0 && index < std::ssize(effectViews))
        return effectViews[size_t(index)];
    Console::Error(Format("No valid Effect View could be created from index {0}!", index));
    return nullptr;
}

void BreakEffectBridge::OnBreak(const Block &block) {
    if (!block.GetTraitBool(effectTrait))
        return;
    // The trait is set before the parameter is raised, and both happen even if effect is null.
    // Just the sound and the view depend on effect.
    block.SetTrait(suppressBreaker, 1);
    block.RaiseParameter(effectTrait);
    if (effect)
        PlayEffect(*effect, block.Cell(), block.GetTraitValue(colorTrait), boardController->ViewParent());
}

void BreakEffectBridge::PlayEffect(const AbstractEffect &effect, const Vector3Int &cell, int32_t color,
                                   Transform *parent) {
    // The sound comes before the check of the prototype, so an effect without a view for this
    // colour is still heard.
    PlaySound(effect.sound);
    const Ref<Norvex::View> prototype = effect.GetEffectView(color);
    if (!prototype)
        return;
    Norvex::View *shown = Instantiate(prototype, parent);
    // The position is local, so parent must have its origin where cell coordinates begin.
    shown->SetLocalPosition(PuzzleGame::BoardSimulator::GetCellCenter(cell).ToVector3());
    shown->ShowOnce();
}

void ComboBridge::OnCombo(const Block::Combo &combo) {
    Block first = combo.block0, second = combo.block1;
    // The blocks may arrive in either order. If the combination has a primary block, this makes it
    // the first one, whose cell decides where the effect appears.
    if (combo.combo->hasPrimary && first.Definition() != combo.combo->block0)
        std::swap(first, second);
    const auto found = effects.find(combo.combo);
    const auto *tile = boardController->TryGetTileView(first.Cell());
    // Without an entry or a tile view at that cell the combination stays silent as well as
    // invisible.
    if (found == effects.end() || !found->second || !tile)
        return;
    // The default value stands for a block without a colour. If the default is -1, the first block
    // has -1 and the second has 3, the effect is asked for view 3. If both are coloured, the first
    // wins.
    const bool isColored = color && !first.TraitEquals(color, color->DefaultValue());
    PlaySound(found->second->sound);
    if (const Ref<Norvex::View> prototype =
            found->second->GetEffectView((isColored ? first : second).GetTraitValue(color)))
        Instantiate(prototype, tile->GetTransform())->ShowOnce();
}

void SeekerComboBridge::OnDelayedCombo(const Vector3Int &cell, const Block::Combo &combo, PuzzleGame::Fix64 delay) {
    // Picks the partner of the seeker. If both blocks are seekers, block1 counts as the carried
    // one.
    const Block &carried = combo.block0.GetTraitBool(seeker) ? combo.block1 : combo.block0;
    const auto *controller = boardController->ControllerOf(carried);
    const auto *bridge = controller ? controller->GetComponentInChildren<BreakViewBridge>() : nullptr;
    const auto *tile = boardController->TryGetTileView(cell);
    if (!bridge || !bridge->EffectView() || !tile)
        return;
    // The view is created at once and kept inactive, so that the routine needs neither the carried
    // block nor its controller after the delay.
    const Ref<Norvex::View> shown = Instantiate(bridge->EffectView(), tile->GetTransform());
    shown->Host()->SetActive(false);
    StartRoutine(ShowLater(shown, delay.ToFloat()));
}

Routine SeekerComboBridge::ShowLater(Ref<Norvex::View> view, float seconds) {
    // The view is a parameter by value because the caller's variable is gone once the routine
    // waits. The view itself can disappear in the meantime, hence the check afterwards.
    co_await WaitForSeconds(seconds);
    if (!view)
        co_return;
    // The object was deactivated on creation and has to be active again before its view is shown.
    view->Host()->SetActive(true);
    view->ShowOnce();
}

// --- Views ---

void CellMark::Set(const Vector3Int &cell) {
    // Moves the mark before activating it, so it does not flash up on the cell chosen earlier.
    mark->GetTransform()->SetLocalPosition(PuzzleGame::BoardSimulator::GetCellCenter(cell).ToVector3());
    mark->SetActive(true);
}

void ViewDisplayer::ShowView(const Ref<Norvex::View> &prototype) {
    if (prototype)
        Instantiate(prototype)->ShowOnce();
}

// Gives null for a null prototype, which lets the callers check a single result.
static Norvex::View *PlaceOn(const Ref<Transform> &board, const Ref<Norvex::View> &prototype) {
    return prototype ? Instantiate(prototype, board.Get()) : nullptr;
}

void ViewOnBoardDisplayer::ShowView(const Ref<Norvex::View> &prototype) {
    Norvex::View *shown = PlaceOn(board, prototype);
    if (!shown)
        return;
    // Adds offset to the position that the instance brings along: (1, 2, 0) with offset (0, 0.5,
    // 0) gives (1, 2.5, 0). The overload with a position replaces it instead.
    shown->SetLocalPosition(shown->GetTransform()->LocalPosition() + offset);
    shown->ShowOnce();
}

void ViewOnBoardDisplayer::ShowView(const Ref<Norvex::View> &prototype, const Vector3 &position) {
    Norvex::View *shown = PlaceOn(board, prototype);
    if (!shown)
        return;
    shown->SetLocalPosition(position + offset);
    shown->ShowOnce();
}

Ref<Norvex::View> BreakerEffectDisplayer::PrototypeFor(const Block &block) const {
    // An entry for the block's definition takes precedence over the colours, even if that entry is
    // empty; the colour lists are not tried then.
    if (const auto found = blockViewPrototypes.find(block.Definition()); found != blockViewPrototypes.end())
        return found->second;
    const auto found = colorBlockViewPrototypes.find(block.Definition());
    const int32_t color = block.GetTraitValue(colorTrait);
    // A colour outside the list gives no view and no message: a list of four covers colours 0 to
    // 3.
    if (found == colorBlockViewPrototypes.end() || color < 0 || color >= std::ssize(found->second))
        return nullptr;
    return found->second[size_t(color)];
}

void BreakerEffectDisplayer::ShowView(const Block &block) {
    Norvex::View *shown = block ? PlaceOn(board, PrototypeFor(block)) : nullptr;
    if (!shown)
        return;
    // Starts from the raw cell coordinates, not from the cell's centre, so offset has to cover
    // that distance: cell (2, 3, 0) with offset (0.5, 0.5, 0) gives (2.5, 3.5, 0).
    shown->SetLocalPosition(offset + Vector3(block.Cell()));
    shown->ShowOnce();
}

void TendrilOnBoardDisplayer::ShowView(const Vector3 &origin, const Vector3 &way, int32_t index) {
    // An index outside the list shows nothing.
    if (index >= 0 && index < std::ssize(tweenView))
        ShowView(tweenView[size_t(index)], origin, way);
}

void TendrilOnBoardDisplayer::ShowView(const Ref<Norvex::TweenView> &prototype, const Vector3 &origin,
                                       const Vector3 &way) {
    if (!prototype)
        return;
    Norvex::TweenView *ray = Instantiate(prototype, board.Get());
    // Registered before Show, so that the instance discards itself when it is hidden; this class
    // keeps no reference to it.
    ray->OnHidden().Set(Delegate(ray, &Norvex::TweenView::Discard));
    const Vector3 from = origin + originOffset;
    // The third vector is a distance from the start, not a point on the board. With origin (1, 1,
    // 0), originOffset (0.5, 0.5, 0) and way (3, 0, 0), the view reaches from (1.5, 1.5, 0) to
    // (4.5, 1.5, 0). The offset thus moves both ends.
    ray->Show({.origin = from, .destination = from + way, .duration = duration});
}

// --- Vibrations ---

template <typename Map, typename Key>
static const Norvex::VibrationDefinition *FindVibration(const Map &map, const Key &key) {
    const auto found = map.find(key);
    // A missing key and an empty entry both give null, so in Vibrate both lead to the default. The
    // pointer does not own the definition; the map's entry does.
    return found != map.end() ? found->second.Get() : nullptr;
}

static void Vibrate(const Norvex::VibrationDefinition *special, const Ref<Norvex::VibrationDefinition> &usual) {
    if (special)
        special->Vibrate();
    else if (usual)
        usual->Vibrate();
}

void VibrateProvider::OnMatch(const PuzzleGame::Match &) { Vibrate(nullptr, defaultMatchVibrate); }
void VibrateProvider::OnBlockBreak(const Block &block) {
    Vibrate(FindVibration(blockBreakVibrates, block.Definition()), defaultBreakVibrate);
}
void VibrateProvider::OnCombo(const Block::Combo &combo) {
    Vibrate(FindVibration(comboVibrates, combo.combo), defaultComboVibrate);
}

void VibrateProvider::OnTraitBreak(const Ref<PuzzleGame::Trait> &trait, int32_t delay) {
    // Unlike the other handlers this one has no default: a trait without an entry causes no
    // vibration.
    const auto found = traitBreakVibrates.find(trait);
    if (found == traitBreakVibrates.end() || !found->second)
        return;
    // Zero and negative delays vibrate within this call, without a routine.
    if (delay < 1)
        found->second->Vibrate();
    else
        StartRoutine(VibrateLater(found->second, delay));
}

Routine VibrateProvider::VibrateLater(Vibration vibration, int32_t milliseconds) {
    // The delay is in milliseconds. The cast keeps the fraction: 250 gives 0.25 seconds, where an
    // integer division would give 0.
    co_await WaitForSeconds(float(milliseconds) / 1000);
    Console::Log(Format("##### vibrate after: {0}", milliseconds));
    vibration->Vibrate();
}

}
