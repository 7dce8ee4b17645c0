#pragma once

#include "MatchGame/Board/VariantDefinition.h"

#include <algorithm>
#include <memory>
#include <span>

namespace MatchGame {

class BlockModel;
class BoardModel;
class EffectorControllerDefinition;
struct BoardConfiguration;

// A named depth of the board, such as Pieces or Covers. Each cell can hold one block at each depth.
class BoardDepthId : public NamedAsset {
public:
    int32_t depth = 0;
    static void Describe(TypeDescription<BoardDepthId> type);
};
inline int32_t DepthOf(const Ref<BoardDepthId> &id) { return id ? id->depth : 0; }
inline void AddDepth(std::vector<int32_t> &depths, int32_t depth) {
    if (std::find(depths.begin(), depths.end(), depth) == depths.end())
        depths.push_back(depth);
}

// A kind of block: its variants, what it starts with, how it breaks and how it looks.
class BlockDefinition : public NamedAsset {
public:
    enum class VariantType : int32_t { Default, Content };
    struct VariantListOption {
        std::vector<Ref<VariantDefinition>> variants;
        static void Describe(TypeDescription<VariantListOption> type);
    };

    // The initial state of every block of this kind.
    StoredBlock blockModel;
    Ref<BlockView> baseView;
    std::vector<WeakReference> baseViewOptions;
    std::vector<Ref<VariantDefinition>> variants;
    // Alternatives to `variants`, of which the configuration can choose one.
    std::vector<VariantListOption> variantListOptions;
    std::vector<BlockDataField> dataFields;
    std::vector<std::string> tags;
    Ref<BreakActionDefinition> breakAction;
    Ref<EffectorDefinition> breakEffector;
    Ref<EffectorDefinition> altBreakEffector;
    std::vector<Ref<EffectorControllerDefinition>> createFromMatchEffectorControllerList;
    Ref<BoardDepthId> defaultDepthId;
    int32_t breakSoundIndex = -1;
    int32_t finalBreakSoundIndex = -1;
    std::vector<int32_t> additionalBreakSoundIndex;
    std::vector<int32_t> additionalFinalBreakSoundIndex;
    VariantType variantType = VariantType::Default;

    int32_t DefaultDepth() const { return DepthOf(defaultDepthId); }
    // Whether a goal that asks for blocks of this kind also counts these blocks: by their name, or by one of their
    // tags.
    bool CountsAs(const std::string &kind) const;
    // The variants in use, by index.
    std::span<const Ref<VariantDefinition>> VariantDefinitions() const {
        return chosenList ? chosenList->variants : variants;
    }
    const VariantDefinition *TryGetVariant(int32_t index) const;
    const EffectorDefinition *BreakEffector() const {
        return usesAltEffector ? altBreakEffector.Get() : breakEffector.Get();
    }
    // Returns the controller at the index, or the first one if the index is outside the list; null if the list is
    // empty.
    const EffectorControllerDefinition *GetCreateFromMatchEffectorController(int32_t index) const;

    // Chooses the variants and the effector that the configuration asks for. Called when a board is made, so that rules
    // needn't ask the configuration each time.
    void Configure(const BoardConfiguration &configuration);

    // Creates a block that is not placed yet. If the board replaces this kind of block by another, the new block is of
    // that kind. A variant index outside the list counts as 0.
    BlockModel &CreateModel(BoardModel &board) const;
    BlockModel &CreateModel(int32_t variantIndex, BoardModel &board) const;
    BlockModel &CreateModel(const BlockData &data, BoardModel &board) const;
    BlockModel &CreateModel(const StoredBlock &stored, BoardModel &board) const;

    static void Describe(TypeDescription<BlockDefinition> type);

private:
    // Null if `variants` is used instead.
    const VariantListOption *chosenList = nullptr;
    bool usesAltEffector = false;
};

class BlockDefinitionList : public DataAsset {
public:
    std::vector<Ref<BlockDefinition>> blockDefinitions;

    bool Contains(NameId name) const;
    static void Describe(TypeDescription<BlockDefinitionList> type);
};

template <typename Definition>
bool ContainsName(const std::vector<Ref<Definition>> &definitions, NameId name) {
    for (const Ref<Definition> &definition : definitions) {
        if (definition && definition->Id() == name)
            return true;
    }
    return false;
}

}
