#pragma once

#include "MatchGame/Board/BlockDefinition.h"

namespace MatchGame {

// Which configuration flag lets the morph effect of a combo work in its other way.
enum class MorphAltType : int32_t { NONE, LINE_BREAKER, X_BREAKER, BOMB_BREAKER, SEEKER_BREAKER };

// What happens when two specials are swapped into each other. One of them is the primary block, which does the combo's
// work.
struct Combo {
    Ref<BlockDefinition> block0;
    Ref<BlockDefinition> block1;
    // Else it is the same with the two the other way round.
    bool orderMatters = false;
    // The primary one. Without it that is the block that was moved.
    Ref<BlockDefinition> primaryBlock;
    // The kind whose colour the other one takes on.
    Ref<BlockDefinition> passVariant;
    // What the primary block sets off. Configuration picks one.
    std::vector<Ref<EffectorDefinition>> breakEffectorOptions;
    // The variant for the effectors of both; -1 for their own.
    int32_t forceEffectorVariant = -1;
    // How the blocks of the two kinds break, in place of their own way.
    Ref<BreakActionDefinition> breakAction0;
    Ref<BreakActionDefinition> breakAction1;
    // Afterwards a fresh block of the kind breaks on the same cell; the second one may be of another kind.
    bool cloneAndBreakPrimaryBlock = false;
    bool cloneAndBreakSecondaryBlock = false;
    Ref<BlockDefinition> replaceSecondaryBlockDefinition;
    // In milliseconds.
    uint32_t clonedBreakSecondaryDelay = 0;
    // The secondary block rides on the view of the primary one.
    bool attachSecondaryViewOnPrimaryView = false;
    // Else its own effector is silent.
    bool enableSecondaryEffector = false;
    // Configuration says whether the breaks of a morph come one by one.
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
    // No combos without a definition.
    explicit MatchCombos(const Ref<MatchCombosDefinition> &definition);

    void AddCombo(const Combo &combo);
    // For the block that was moved and the one it was moved onto; none when they make no combo.
    const Combo *GetCombo(NameId block0, NameId block1) const;
    // Whether there is any combo that begins with the kind.
    bool InCombo(NameId block) const;
    // Every combo has at least one such block: usually the special, when the other one is an ordinary piece.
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
