#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A race for the most pieces of one kind.
class SweetRacePVPModel final : public BaseCollectionPVPModel {
public:
    static void Describe(TypeDescription<SweetRacePVPModel> type) { type.Base<BaseCollectionPVPModel>(); }
};
DESCRIBED_TYPE(SweetRacePVPModel, "Tarrowby.SweetRacePVPModel")

}
