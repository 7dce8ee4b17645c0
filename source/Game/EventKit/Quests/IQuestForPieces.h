#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// A quest for a number of pieces of one kind: a collection, or one of its milestones.
class IQuestForPieces : public virtual Norvex::IQuestModel {
public:
    // A kind of block and one of its variants, as boards name them.
    virtual std::string ObjectType() const = 0;
    virtual std::string Variant() const = 0;
    virtual int32_t Amount() const = 0;
};

}
