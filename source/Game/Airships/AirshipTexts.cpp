/*
 * Answers which airships are on offer or can be earned, and supplies their texts. Everything about
 * the sale goes through Vault(), so key and price are empty as soon as no airship is available.
 */
#include "Game/Airships/AirshipTexts.h"

#include "Game/Airships/IAirShipChallengeQuestModel.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"

namespace Tarrowby {

using Norvex::Services;

std::set<std::string> ShownAirships::InChallenges() {
    std::set<std::string> keys;
    // Without an event manager the set stays empty.
    if (const auto *events = Services::Container().ResolveOpt<Norvex::IEventModelManager>()) {
        for (const IAirShipChallengeQuestModel *challenge : events->GetEventsByType<IAirShipChallengeQuestModel>()) {
            if (challenge->IsActive())
                keys.insert(challenge->AirShipId());
        }
    }
    return keys;
}

IAirshipVaultHelper *ShownAirships::Vault() {
    auto *vault = Services::Container().ResolveOpt<IAirshipVaultHelper>();
    // The helper may exist without an airship to sell, so both are checked.
    return vault && vault->IsAirshipAvailable() ? vault : nullptr;
}

std::string ShownAirships::VaultKey() {
    const IAirshipVaultHelper *vault = Vault();
    return vault ? vault->AvailableAirshipKey() : "";
}

std::string ShownAirships::NameOf(const AirshipDefinitionBase &airship) {
    // The airship's key is also the key of its translated name.
    return Services::Translation()->Translate(airship.AirshipKey());
}

std::string ShownAirships::DescriptionOf(const WendalAirshipDefinition &airship) {
    // Only -1 stands for no challenge. An index of 0 or 3 is put into the translated text.
    return airship.ChallengeIndex() == -1
               ? FlavorOf(airship)
               : Services::Translation()->Translate("airship_challenge_description", airship.ChallengeIndex());
}

std::string ShownAirships::FlavorOf(const WendalAirshipDefinition &airship) {
    return airship.FlavorTextKey().empty() ? "" : Services::Translation()->Translate(airship.FlavorTextKey());
}

std::string ShownAirships::PriceInVault() {
    const IAirshipVaultHelper *vault = Vault();
    // A cost of 500 is passed to the translation as the text "500". The map's panel compares the
    // whole result with its button to notice a new price.
    return vault ? Services::Translation()->Translate("unlock_for_short", ToText(vault->GetFinalCostInCoins())) : "";
}

}
