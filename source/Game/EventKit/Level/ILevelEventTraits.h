#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Foundation/Value.h"

// What events may be that have a say in levels.
namespace Tarrowby {

// It counts something.
class IBaseCollectionEvent : public virtual Norvex::IEventModel, public virtual IProgressEvent {
public:
    virtual std::string ObjectType() const = 0;
    virtual std::string Variant() const = 0;
    // How many are wanted, and how many there are: all, or as of the progress that the player has seen last.
    virtual int32_t Amount() const = 0;
    virtual int32_t GetCount(bool fromLastProgress) const = 0;
};
// What it counts is gathered on the board.
class ICollectionEvent : public virtual IBaseCollectionEvent {};

// A collection that also counts what is gathered in levels that were won before.
class ICanProgressOnAlreadyBeatenLevels {
public:
    virtual ~ICanProgressOnAlreadyBeatenLevels() = default;
    virtual bool CanProgressOnAlreadyBeatenLevels() const = 0;
};

// It has levels of its own in tiers, and others each time that it is played through.
class ILevelPoolQuestModel {
public:
    virtual ~ILevelPoolQuestModel() = default;
    // The names of levels. Tiers other than 2 to 5 have the first pool.
    virtual List GetLevelPool(int32_t tier) const = 0;
    virtual int32_t CompletionCount() const = 0;
    virtual Dictionary Config() const = 0;
};

class IRandomLevelPoolQuestModel : public virtual ILevelPoolQuestModel {
public:
    // The one that was drawn for the tier; else it draws one that has not been played.
    virtual std::string GetLevelBundleName(int32_t tier) = 0;
};

}
