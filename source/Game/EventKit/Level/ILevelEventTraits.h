#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Foundation/Value.h"

// Interfaces of events that take part in levels.
namespace Tarrowby {

// An event in which players collect objects of one kind.
class IBaseCollectionEvent : public virtual Norvex::IEventModel, public virtual IProgressEvent {
public:
    virtual std::string ObjectType() const = 0;
    virtual std::string Variant() const = 0;
    // The number of objects that the player has to collect. GetCount returns how many he has collected since he last
    // saw the progress or, if fromLastProgress is false, in this level.
    virtual int32_t Amount() const = 0;
    virtual int32_t GetCount(bool fromLastProgress) const = 0;
};
// An event that counts what is gathered on the board.
class ICollectionEvent : public virtual IBaseCollectionEvent {};

// A collection that also counts what is gathered in levels that were won before.
class ICanProgressOnAlreadyBeatenLevels {
public:
    virtual ~ICanProgressOnAlreadyBeatenLevels() = default;
    virtual bool CanProgressOnAlreadyBeatenLevels() const = 0;
};

// A quest with its own levels, in tiers. The levels differ each time that the quest is played through.
class ILevelPoolQuestModel {
public:
    virtual ~ILevelPoolQuestModel() = default;
    // The names of the tier's levels. Tiers outside 1 to 5 have those of tier 1.
    virtual List GetLevelPool(int32_t tier) const = 0;
    virtual int32_t CompletionCount() const = 0;
    virtual Dictionary Config() const = 0;
};

class IRandomLevelPoolQuestModel : public virtual ILevelPoolQuestModel {
public:
    // The level that was drawn for the tier. If none was, draws one that has not been played.
    virtual std::string GetLevelBundleName(int32_t tier) = 0;
};

}
