#pragma once

#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/EventKit/Pvp/BasicPVPModel.h"

namespace Tarrowby {

// What a competition collects: { "objectType": "Piece", "variant": "Strawberry", "amount": 200 }.
class CollectionPVPEvent {
public:
    static constexpr std::string_view OBJECT_TYPE = "objectType";
    static constexpr std::string_view VARIANT = "variant";
    static constexpr std::string_view AMOUNT = "amount";

    // Must not outlive the model.
    explicit CollectionPVPEvent(const BasicPVPModel &model) : pvpModel(model) {}

    std::string ObjectType() const { return pvpModel.ConfigData<std::string>(OBJECT_TYPE, ""); }
    std::string Variant() const { return pvpModel.ConfigData<std::string>(VARIANT, ""); }
    int32_t Amount() const { return pvpModel.ConfigData<int32_t>(AMOUNT, 0); }
    // Returns how many pieces were collected since the player last saw his score or, if fromLastProgress is false, in
    // this level.
    int32_t GetCount(bool fromLastProgress) const;

private:
    const BasicPVPModel &pvpModel;
};

// The base of competitions in which the players collect pieces.
class BaseCollectionPVPModel : public BasicPVPModel, public IBaseCollectionEvent {
public:
    std::string ObjectType() const override { return CollectionPVPEvent(*this).ObjectType(); }
    std::string Variant() const override { return CollectionPVPEvent(*this).Variant(); }
    int32_t Amount() const override { return CollectionPVPEvent(*this).Amount(); }
    int32_t GetCount(bool fromLastProgress) const override {
        return CollectionPVPEvent(*this).GetCount(fromLastProgress);
    }

    static void Describe(TypeDescription<BaseCollectionPVPModel> type);
};

}
