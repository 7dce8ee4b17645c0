/*
 * Keeps a competition's counts of purchased offers and won crowns, each under a key built from the
 * offer's index or the crown's type. Reading and incrementing share PvpCount, so a missing count
 * starts at 0.
 */
#include "Game/Player/Records/PvpStates.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"

namespace Tarrowby {

static int32_t PvpCount(const Dictionary &state, const std::string &key) {
    return ReadStored<int32_t>(state, key, 0, IfMissing::WriteBack);
}

static void IncrementPvpCount(const Dictionary &state, const std::string &key) {
    state.Set(key, PvpCount(state, key) + 1);
}

static std::string OfferCountKey(int32_t index) { return Format("numPurchasedOffer{0}", index); }
static std::string CrownCountKey(std::string_view crownType) { return Format("{0}Crowns", crownType); }

void BasePVPState::SetActivateTime() const { Set("activateTime", Norvex::DateTimeUtil::GetUnixTime()); }
int32_t BasePVPState::GetNumPurchasedOffer(int32_t index) const { return PvpCount(dict, OfferCountKey(index)); }
void BasePVPState::IncrementNumPurchasedOffer(int32_t index) const { IncrementPvpCount(dict, OfferCountKey(index)); }

template <std::derived_from<BasePVPState> Base>
void WithCrowns<Base>::IncrementCrown(std::string_view crownType) const {
    // Keeps an unknown type from creating a key of its own.
    if (std::ranges::count(TYPES, crownType) > 0)
        IncrementPvpCount(StateData(), CrownCountKey(crownType));
}

template <std::derived_from<BasePVPState> Base>
int32_t WithCrowns<Base>::GetPersonalGoalsCrownCount(std::string_view crownType) const {
    const auto worst = std::ranges::find(TYPES, crownType);
    int32_t count = 0;
    // Adds up from the best type to the given one, so silver gives gold plus silver. For an
    // unknown type, worst is the end and the loop doesn't run.
    for (auto type = std::begin(TYPES); worst != std::end(TYPES) && type <= worst; ++type)
        count += PvpCount(StateData(), CrownCountKey(*type));
    return count;
}

// The template's methods are defined in this source file, so a further base needs its own
// instantiation here.
template class WithCrowns<BasePVPState>;
template class WithCrowns<StandardizedBasePvpState>;

}
