/*
 * Turns the board's data into views and pictures. A block's view is assembled from prototypes: the
 * first becomes the root, and those of its variants and of modifiers with hit points left become
 * layers below it, with the tint set in between and the caches reset at the end. The other
 * functions find prototypes, sprites, icons and doobers by definition, without a block on the
 * board. Alternative looks come from the configuration, which maps a definition's name to an index
 * in its list of options.
 */
#include "MatchGame/Presentation/Views/BlockViews.h"

#include "MatchGame/Simulator/BoardServices.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

namespace MatchGame {

namespace {

// Returns the alternative look that the configuration chooses for a definition; null for the usual look.
template <typename Option>
const Option *ChosenOption(const NamedAsset &definition, const std::vector<Option> &options) {
    const auto &chosen = BoardServices::Current().Configuration()->blocks.nameVariantListOptionIndex;
    const auto index = chosen.find(definition.Name());
    // A name without an entry and an index outside the list both mean the usual look. With two
    // options, 0 and 1 are accepted and 2 is not.
    const bool isOption = index != chosen.end() && IsInside(index->second, static_cast<int>(options.size()));
    return isOption ? &options[index->second] : nullptr;
}

template <typename T>
T *LoadView(const WeakReference &reference) {
    // The result is part of the template, so it serves as a prototype for Instantiate. It is null
    // if loading fails or the root object has no such component.
    const Ref<Template> found = ContentLoader::Current().Load<Template>(reference);
    return found ? found->Root()->GetComponent<T>() : nullptr;
}

// Creates a block's view from several ones: the first becomes the root, the others its layers.
class ViewAssembly {
public:
    explicit ViewAssembly(Transform *parent) : parent(parent) {}

    BlockView *Root() const { return root; }

    void Add(const BlockView *prototype, uint64_t displayFlag = 0) {
        if (!prototype)
            return;
        // Later views go below the root's `view` transform, or below the root itself if that isn't
        // set. As null prototypes are skipped, the root is the first one that exists.
        Transform *layers = !root ? parent : root->view ? root->view.Get() : root->GetTransform();
        BlockView *view = Instantiate(prototype, layers);
        view->displayFlag = displayFlag;
        if (!root)
            root = view;
    }

    // Adds the views of a variant for its current hit points.
    void Add(const Variant &variant) {
        Add(variant.Definition()->baseView.Get(), variant.displayFlag);
        // The two parallel types show several entries of the data at once, the others a single
        // stage.
        const DisplayType displayType = variant.Definition()->displayType;
        const bool hidesContainedBlocks =
            displayType == DisplayType::Parallel || displayType == DisplayType::ParallelInverse
                ? AddStack(variant, displayType == DisplayType::ParallelInverse)
                : AddStage(variant);
        // Overwritten for each variant, so the one added last decides for the whole block.
        if (root)
            root->showContainedBlocks = !hidesContainedBlocks;
    }

private:
    // Adds the views of variant.CurrentData(). Returns whether that entry of the variant's data, or an earlier one,
    // hides the contained blocks.
    bool AddStage(const Variant &variant) {
        const VariantData *current = variant.CurrentData();
        bool hidesContainedBlocks = false;
        for (int i = 0; current; i++) {
            const VariantData &entry = variant.Definition()->data[i];
            if (!variant.ShouldDisplay(i))
                continue;
            hidesContainedBlocks |= entry.hideContainedBlocks;
            if (&entry != current)
                continue;
            // The order matters if nothing has been added yet: enabledView then becomes the root,
            // and `view` its layer.
            Add(entry.enabledView.Get(), variant.displayFlag);
            Add(entry.view.Get(), variant.displayFlag);
            break;
        }
        return hidesContainedBlocks;
    }
    // Adds a view for each entry of the variant's data that has hit points left. With `showsDamage`, adds one for each
    // that has lost all of them.
    bool AddStack(const Variant &variant, bool showsDamage) {
        // Take entries with 2, 3 and 1 hit points and 4 of 6 left. Normally `left` is 4, 2 and -1,
        // so the first two are shown, the second although it is damaged. With `showsDamage` it is
        // 2, 0 and -3, so only the first is shown, as the one that is used up.
        int32_t left = showsDamage ? variant.totalHp - variant.hp : variant.hp;
        bool hidesContainedBlocks = false;
        for (int i = 0; i < static_cast<int>(variant.Definition()->data.size()); i++) {
            const VariantData &entry = variant.Definition()->data[i];
            // Skipped before the subtraction below, so an entry that isn't displayed uses up no
            // hit points.
            if (!variant.ShouldDisplay(i))
                continue;
            hidesContainedBlocks |= entry.hideContainedBlocks;
            // Shown whatever the hit points are, unlike `view`.
            Add(entry.enabledView.Get(), variant.displayFlag);
            if (showsDamage ? left >= entry.hp : left > 0)
                Add(entry.view.Get(), variant.displayFlag);
            left -= entry.hp;
        }
        return hidesContainedBlocks;
    }

    Transform *parent;
    BlockView *root = nullptr;
};

}

BlockView *CreateBlockView(const BoardDefinition &board, const BlockModel &block, Transform *parent) {
    const BlockDefinition *definition = board.FindBlock(block.name);
    if (!definition || block.variants.empty())
        return nullptr;
    const WeakReference *option = ChosenOption(*definition, definition->baseViewOptions);
    const BlockView *optionView = option ? LoadView<BlockView>(*option) : nullptr;

    ViewAssembly assembly(parent);
    // Added first, so that it becomes the root. An option that can't be loaded falls back to the
    // usual view.
    assembly.Add(optionView ? optionView : definition->baseView.Get());
    // The block's own sound is the default. Each variant or modifier with a sound replaces it, so
    // the last one wins.
    int32_t breakSound = definition->breakSoundIndex;
    const auto add = [&](const Variant &variant) {
        assembly.Add(variant);
        if (variant.Definition()->breakSoundIndex != -1)
            breakSound = variant.Definition()->breakSoundIndex;
    };
    for (const Variant &variant : block.variants)
        add(variant);
    BlockView *view = assembly.Root();
    // Happens when none of the prototypes is set.
    if (!view)
        return nullptr;

    // A modifier's tint is for the block alone, so it is set before the modifiers' own layers are added.
    for (const ModifierVariant &modifier : block.modifiers) {
        const auto *tint = FindDataField(modifier.variant.Definition()->referenceDataFields,
                                         BlockDataField::Key::ModifyBlockTintColor);
        // The first modifier that has both hit points left and a tint decides; tints aren't mixed.
        if (modifier.variant.hp > 0 && tint) {
            view->SetTintColor(static_cast<uint32_t>(tint->value));
            break;
        }
    }
    for (const ModifierVariant &modifier : block.modifiers) {
        if (modifier.variant.hp > 0)
            add(modifier.variant);
    }
    // SetTintColor may have filled the renderer cache before the modifiers' layers existed.
    // Without the reset, later changes of tint or mask would miss these layers.
    view->ResetCaches();
    view->breakSoundIndex = breakSound;
    // Variants and modifiers replace only the usual sound; these three come from the block's
    // definition alone.
    view->finalBreakSoundIndex = definition->finalBreakSoundIndex;
    view->additionalBreakSoundIndex = definition->additionalBreakSoundIndex;
    view->additionalFinalBreakSoundIndex = definition->additionalFinalBreakSoundIndex;
    return view;
}

// Returns a prototype, not a view in the scene, and takes the first entry of the data regardless
// of hit points. Blocks are looked up before modifiers, and for a modifier the index is ignored. A
// known block with an unknown index gives null.
const BlockView *GetBlockView(const BoardDefinition &board, NameId name, int32_t variantIndex) {
    const VariantDefinition *variant = nullptr;
    if (const BlockDefinition *block = board.FindBlock(name))
        variant = block->TryGetVariant(variantIndex);
    else if (const ModifierDefinition *modifier = board.FindModifier(name))
        variant = modifier->Variant();
    return variant && !variant->data.empty() ? variant->data.front().view.Get() : nullptr;
}

Sprite *GetBlockSprite(const BoardDefinition &board, NameId name, int32_t variantIndex) {
    const BlockView *view = GetBlockView(board, name, variantIndex);
    return view ? view->Sprite() : nullptr;
}

// --- Pictures of goals ---

Hostside::Sprite *BlockDetector::Block::Icon() const {
    // Uses the variant's baseView, whereas GetBlockSprite uses the view of the first data entry,
    // so the two pictures can differ.
    const VariantDefinition *variant = definition ? definition->TryGetVariant(variantIndex) : nullptr;
    return variant && variant->baseView ? variant->baseView->Sprite() : nullptr;
}

const WeakReference &BlockDetector::ChosenIcon() const {
    const BlockOptionReference *option = ChosenOption(*this, variantBlockOptions);
    // An option may leave its icon empty, and then the usual one is kept.
    return option && !option->icon.IsEmpty() ? option->icon : icon;
}

void BlockDetector::LoadIcon(const Delegate<void(const Ref<Sprite> &)> &onIconLoaded) const {
    // Hands the icon to the callback instead of returning it. It shares ChosenIcon with Icon(), so
    // both load the same picture.
    Norvex::Services::Asset()->Load<Sprite>(ChosenIcon())->WithValue(onIconLoaded);
}

Ref<Sprite> BlockDetector::Icon() const { return ContentLoader::Current().Load<Sprite>(ChosenIcon()); }

std::vector<Ref<Sprite>> BlockGoalSet::GetIcons() const {
    std::vector<Ref<Sprite>> icons;
    // A goal without a detector adds a null, so that each icon keeps the index of its goal.
    for (const BlockGoal &goal : goals)
        icons.push_back(goal.blockDetector ? goal.blockDetector->Icon() : nullptr);
    return icons;
}

const Norvex::View *BlockDetector::LoadDoober() {
    const BlockOptionReference *option = ChosenOption(*this, variantBlockOptions);
    const bool usesLegacy = option && BoardServices::Current().Configuration()->doobers.legacyGoalDooberEnable;
    // Assigned on every call, so a doober from an earlier configuration doesn't linger. The legacy
    // prototype is tried first if enabled, and the option's usual one follows if that gave
    // nothing. Without an option loadedDoober stays null.
    loadedDoober = usesLegacy ? LoadView<Norvex::View>(option->legacyDooberPrototype) : nullptr;
    if (!loadedDoober && option)
        loadedDoober = LoadView<Norvex::View>(option->dooberPrototype);
    return DooberPrototype();
}

Norvex::View *CreateDoober(BlockDetector &detector) {
    // Chosen anew for each doober, so a changed configuration applies from the next one on.
    const Norvex::View *prototype = detector.LoadDoober();
    return prototype ? Instantiate(prototype) : nullptr;
}

}
