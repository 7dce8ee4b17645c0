#pragma once

#include "MatchGame/Board/BlockDefinition.h"

namespace MatchGame {

// Tells which setting turns on a combo's alternative morph effect. LINE_BREAKER stands for
// enableRainbowLineMorphAltBlock, and so on.
enum class MorphAltType : int32_t { NONE, LINE_BREAKER, X_BREAKER, BOMB_BREAKER, SEEKER_BREAKER };

// What happens when two specials are swapped into each other. One of them is the primary block, which does the combo's
// work.
struct Combo {
    Ref<BlockDefinition> block0;
    Ref<BlockDefinition> block1;
    // If false, the combo also works the other way round.
    bool orderMatters = false;
    // The kind of the primary block. If null, the block that was moved is the primary one.
    Ref<BlockDefinition> primaryBlock;
    // The kind of the block that passes its colour on to the other one.
    Ref<BlockDefinition> passVariant;
    // What the primary block sets off. The configuration chooses one of these.
    std::vector<Ref<EffectorDefinition>> breakEffectorOptions;
    // The variant for the effectors of both blocks; -1 for their own.
    int32_t forceEffectorVariant = -1;
    // These replace the break actions of the blocks of kind block0 and block1.
    Ref<BreakActionDefinition> breakAction0;
    Ref<BreakActionDefinition> breakAction1;
    // Whether the block breaks twice: after its break, a new block of the same kind is created on its cell, and breaks,
    // too. For the secondary block, replaceSecondaryBlockDefinition may name another kind.
    bool cloneAndBreakPrimaryBlock = false;
    bool cloneAndBreakSecondaryBlock = false;
    Ref<BlockDefinition> replaceSecondaryBlockDefinition;
    // In milliseconds.
    uint32_t clonedBreakSecondaryDelay = 0;
    bool attachSecondaryViewOnPrimaryView = false;
    // Whether the secondary block's effector fires, too.
    bool enableSecondaryEffector = false;
    // Whether the configuration's rainbowComboBreakInParallel replaces the morph effect's breakInParallel.
    bool enableConfigurableMorphBreakParallel = false;
    MorphAltType morphAltType = MorphAltType::NONE;

    static void Describe(TypeDescription<Combo> type);
};

class MatchCombosDefinition : public NamedAsset {
public:
    struct ClassifiedCombos {
        std::string classifiedName;
        std::vector<Combo> combos;
        static void Describe(TypeDescription<ClassifiedCombos> type);
    };

    // The author's note.
    std::string description;
    std::vector<Combo> combos;
    std::vector<ClassifiedCombos> classifiedCombosList;

    static void Describe(TypeDescription<MatchCombosDefinition> type);
};

// The combos of a definition by the kinds of the two blocks. A later combo takes the place of an earlier one for the
// same pair.
class MatchCombos {
public:
    // Null for no combos.
    explicit MatchCombos(const Ref<MatchCombosDefinition> &definition);

    void AddCombo(const Combo &combo);
    // Returns the combo of the moved block and the one that it was moved onto; null when they make no combo.
    const Combo *GetCombo(NameId block0, NameId block1) const;
    // Whether there is any combo that begins with the kind.
    bool InCombo(NameId block) const;
    // Whether the kind is a lead. Every combo has at least one lead, usually the special, so a search for combos need
    // only look at the leads.
    bool IsLead(NameId block) const { return std::find(leads.begin(), leads.end(), block) != leads.end(); }

private:
    struct Entry {
        NameId block0;
        NameId block1;
        const Combo *combo;
    };
    void Add(NameId block0, NameId block1, const Combo &combo);

    std::vector<Entry> entries;
    std::vector<NameId> leads;
};

}
