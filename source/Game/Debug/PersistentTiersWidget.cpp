/*
 * Lists each tier id in a foldout, with a number row that edits its tier and, where there is one,
 * a readout of its other data.
 */
#include "Game/Player/PersistentTiersManager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Edits the tiers that are kept when their events end.
MENU_TOOL(PersistentTiersWidget, "PersistentTiers") {
    using Tiers = PersistentTiersManager;
    page.Title("Persistent Tiers Data");
    const auto tiers = page.First<Tiers>();
    // Without a manager the list is empty, so the body may use tiers.Get() freely.
    for (const std::string &id : tiers.Get() ? tiers.Get()->TierIds() : std::vector<std::string>()) {
        const auto feature = tiers.Foldout(id);
        feature.Number(
            "Tier", [id](const Tiers &all) { return all.GetTier(id); },
            [id](const Tiers &all, int32_t tier) {
                // Checked at the time of the edit, so that an id without data isn't given a tier.
                if (all.HasDataFor(id))
                    all.SetTier(id, tier);
            },
            {.counts = EditCounts::AtEveryKey});
        if (const std::string others = tiers.Get()->GetCustomDataReadout(id); !others.empty())
            feature.Text(others);
    }
}

}
