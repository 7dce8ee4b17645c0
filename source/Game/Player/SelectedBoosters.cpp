/*
 * Keeps the chosen numbers within what the player owns, which may have shrunk since a choice was
 * stored. Writing caps the number at the owned quantity, and GetCount() checks it again on
 * reading.
 */
#include "Game/Player/SelectedBoosters.h"

#include "Engine/Services/Services.h"
#include "GameServices/Client.h"

namespace Tarrowby {

int32_t SelectedBoosters::Owned(std::string_view name) const {
    const IBooster *booster = boosters[name];
    return booster ? booster->Quantity() : 0;
}

int32_t SelectedBoosters::GetCount(std::string_view name) const {
    if (!dict.Has(name))
        SetCount(name, 0);
    const int32_t stored = ReadStored<int32_t>(dict, name, 0, IfMissing::LeaveMissing);
    // With 3 stored and 1 owned, this gives 1, which is then written back. The inner max keeps the
    // upper bound from falling below 0, as std::clamp requires.
    const int32_t count = std::clamp(stored, 0, std::max(0, Owned(name)));
    if (count != stored)
        Set(name, count);
    return count;
}

void SelectedBoosters::SetCount(std::string_view name, int32_t count) const {
    Set(name, std::min(count, Owned(name)));
    Norvex::Services::Client()->Update();
}

int32_t SelectedBoosters::Increment(std::string_view name) const {
    if (const int32_t count = GetCount(name); count < Owned(name))
        SetCount(name, count + 1);
    return GetCount(name);
}

int32_t SelectedBoosters::Decrement(std::string_view name) const {
    if (const int32_t count = GetCount(name); count > 0)
        SetCount(name, count - 1);
    return GetCount(name);
}

}
