/*
 * Registers three values for analytics, each as a callback that looks up the manager of pets when
 * it runs, so that the answer reflects the state at that moment. The selected pet and the list of
 * options both start from UnlockedPets, while the suggested pet comes straight from the suggestion
 * module.
 */
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Player/Avatars/AvatarDefinition.h"
#include "Game/Player/Avatars/AvatarModules.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Tells analytics which pet the player has taken into the level, and which he could have taken.
class PetsDataSource final : public AnalyticsDataSource {
public:
    PetsDataSource() {
        Provide({"pet_type"}, [] {
            const auto *const selection = ServiceRef<IPetAvatarManager>()->GetModule<SelectionModule>();
            // Only unlocked pets are compared with the selection, and the first match is reported.
            // The value is an empty string if none matches or there is no selection module.
            for (const AvatarDefinition *const pet : UnlockedPets()) {
                if (selection && selection->HasSelected(*pet))
                    return Value(pet->Name());
            }
            return Value("");
        });
        Provide({"pet_options"}, [] {
            std::vector<std::string> names;
            for (const AvatarDefinition *const pet : UnlockedPets())
                names.push_back(pet->Name());
            return names;
        });
        Provide({"suggested_pet"}, [] {
            const auto *const suggestions = ServiceRef<IPetAvatarManager>()->GetModule<PetLevelSuggestionModule>();
            return suggestions ? suggestions->MostRecentSuggested : "";
        });
    }
    static void Describe(TypeDescription<PetsDataSource> type) { type.Base<AnalyticsDataSource>(); }

private:
    // The pets that the player has, in the designers' order.
    static std::vector<const AvatarDefinition *> UnlockedPets() {
        // The result holds plain pointers to definitions that the manager lists. The callbacks use
        // them at once and keep only copies of the names.
        const ServiceRef<IPetAvatarManager> pets;
        const auto *const unlocks = pets->GetModule<UnlockModule>();
        std::vector<const AvatarDefinition *> unlocked;
        for (const Ref<AvatarDefinition> &pet : pets->AvatarDefinitions()) {
            // Without an UnlockModule no pet counts as unlocked, so "pet_options" is empty and
            // "pet_type" is an empty string.
            if (unlocks && unlocks->HasAvatar(pet.Get()))
                unlocked.push_back(pet.Get());
        }
        return unlocked;
    }
};
DESCRIBED_TYPE(PetsDataSource, "Tarrowby.PetsDataSource")

}
