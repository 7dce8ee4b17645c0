/*
 * Builds a lookup of combos by ordered pairs of block kinds and describes the combo types for
 * data. The constructor feeds each combo through AddCombo, which enters it for one or both orders,
 * and Add keeps one entry per pair along with the list of leads. Entries point into the
 * definition, so its combo lists must stay alive and unchanged as long as the lookup is used.
 */
#include "MatchGame/Mechanics/Matching/MatchCombos.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// The classified lists come after the plain one, so they win when both have the same pair. The
// loops must go by reference, because the address of each combo is kept.
MatchCombos::MatchCombos(const Ref<MatchCombosDefinition> &definition) {
    if (!definition)
        return;
    for (const Combo &combo : definition->combos)
        AddCombo(combo);
    for (const MatchCombosDefinition::ClassifiedCombos &classified : definition->classifiedCombosList) {
        for (const Combo &combo : classified.combos)
            AddCombo(combo);
    }
}

void MatchCombos::AddCombo(const Combo &combo) {
    // A combo with only one kind set can never match a pair, so it is left out.
    if (!combo.block0 || !combo.block1)
        return;
    Add(combo.block0->Id(), combo.block1->Id(), combo);
    // For two blocks of the same kind this enters the same pair again, and Add replaces the first
    // entry.
    if (!combo.orderMatters)
        Add(combo.block1->Id(), combo.block0->Id(), combo);
}

// Erasing first keeps pairs unique, so GetCombo can stop at the first hit.
void MatchCombos::Add(NameId block0, NameId block1, const Combo &combo) {
    std::erase_if(entries, [&](const Entry &entry) { return entry.block0 == block0 && entry.block1 == block1; });
    entries.push_back({block0, block1, &combo});
    // Adds a lead only if the pair has none yet. For A and B in either order, the first call makes
    // A a lead and the second, with B first, adds nothing. A later pair of B and C makes B a lead,
    // too.
    if (!IsLead(block0) && (block0 == block1 || !IsLead(block1)))
        leads.push_back(block0);
}

const Combo *MatchCombos::GetCombo(NameId block0, NameId block1) const {
    for (const Entry &entry : entries) {
        if (entry.block0 == block0 && entry.block1 == block1)
            return entry.combo;
    }
    return nullptr;
}

// Looks at the first kind only. If A onto B is the sole combo and its order matters, this is true
// for A and false for B.
bool MatchCombos::InCombo(NameId block) const {
    return std::any_of(entries.begin(), entries.end(), [&](const Entry &entry) { return entry.block0 == block; });
}

// Each name is tied to its enumerator, while the numeric values serve as indexes in
// Match::MorphContextOf.
DESCRIBED_ENUM(MorphAltType, "MatchGame.MorphAltType", {"NONE", MorphAltType::NONE},
               {"LINE_BREAKER", MorphAltType::LINE_BREAKER}, {"X_BREAKER", MorphAltType::X_BREAKER},
               {"BOMB_BREAKER", MorphAltType::BOMB_BREAKER}, {"SEEKER_BREAKER", MorphAltType::SEEKER_BREAKER})

void Combo::Describe(TypeDescription<Combo> type) {
    type.Fields<&Combo::block0, &Combo::block1, &Combo::orderMatters, &Combo::primaryBlock, &Combo::passVariant,
                &Combo::breakEffectorOptions, &Combo::forceEffectorVariant, &Combo::breakAction0, &Combo::breakAction1,
                &Combo::cloneAndBreakPrimaryBlock, &Combo::cloneAndBreakSecondaryBlock,
                &Combo::replaceSecondaryBlockDefinition, &Combo::clonedBreakSecondaryDelay,
                &Combo::attachSecondaryViewOnPrimaryView, &Combo::enableSecondaryEffector,
                &Combo::enableConfigurableMorphBreakParallel, &Combo::morphAltType>();
}

void MatchCombosDefinition::ClassifiedCombos::Describe(TypeDescription<ClassifiedCombos> type) {
    type.Fields<&ClassifiedCombos::classifiedName, &ClassifiedCombos::combos>();
}

void MatchCombosDefinition::Describe(TypeDescription<MatchCombosDefinition> type) {
    using Self = MatchCombosDefinition;
    type.Base<NamedAsset>().Fields<&Self::description, &Self::combos, &Self::classifiedCombosList>();
}
DESCRIBED_TYPE(MatchCombosDefinition, "MatchGame.MatchCombosDefinition")

}
