#include "Game/Achievements/IFtueModPieceGameplayModel.h"
#include "Game/Welcome/WelcomeTemplateComponents.h"

#include "Engine/Utilities/ComponentHolder.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The welcome screen's tile or banner for the guide to tappable pieces. Shown only if the player's next level has such
// pieces.
template <typename Base>
struct OfPieceGuide : Base {
    using Base::ShouldShow;
    bool ShouldShow(Norvex::IComponentHolder &model) const override {
        const auto *guide = dynamic_cast<const IFtueModPieceGameplayModel *>(&model);
        return (!guide || (guide->IsActive() && guide->ShouldShowComponent())) && Base::ShouldShow(model);
    }
    static void Describe(TypeDescription<OfPieceGuide> type) { type.template Base<Base>(); }
};
using ModPieceGameplayFtueWelcomeEventComponent = OfPieceGuide<WelcomeEventComponent>;
using ModPieceGameplayFtueWelcomeFeaturedComponent = OfPieceGuide<WelcomeFeaturedComponent>;
DESCRIBED_TYPE(ModPieceGameplayFtueWelcomeEventComponent, "Tarrowby.ModPieceGameplayFtueWelcomeEventComponent")
DESCRIBED_TYPE(ModPieceGameplayFtueWelcomeFeaturedComponent, "Tarrowby.ModPieceGameplayFtueWelcomeFeaturedComponent")

}
