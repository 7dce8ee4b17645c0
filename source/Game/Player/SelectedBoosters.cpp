#include "Game/Player/SelectedBoosters.h"

#include "Engine/Services/Services.h"
#include "GameServices/Client.h"

namespace Tarrowby {

int32_t SelectedBoosters::Owned(std::string_view name) const {
    const IBooster *booster = boosters[name];
    return booster ? booster->Quantity() : 0;
}

int32_t SelectedBoosters::GetCount(std::string_view name) const {
    const int32_t stored = GetOrSetDefault<int32_t>(name, 0);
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
    SetCount(name, GetCount(name) + 1);
    return GetCount(name);
}

int32_t SelectedBoosters::Decrement(std::string_view name) const {
    SetCount(name, std::max(0, GetCount(name) - 1));
    return GetCount(name);
}

}
