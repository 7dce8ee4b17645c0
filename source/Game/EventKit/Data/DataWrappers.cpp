/*
 * Implements copy-on-write for the data trees behind the wrappers, and the logging of their
 * errors. Copying a wrapper shares the tree and marks both sides, and Put, through which both
 * Store methods write, clones a marked tree before changing it. The two wrapper classes treat a
 * failing write differently: ObjectDataWrapper logs the error and throws it on, JObjectDataWrapper
 * only logs it.
 */
#include "Game/EventKit/Data/DataWrappers.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

namespace {

std::string_view ClassOf(const IDataProvider &wrapper) { return Type::OfObject(wrapper).FullName(); }

// Works only within a catch block, as it takes the message from std::current_exception(). In the
// formats, {0} is the key, {1} the value's type and {2} the wrapper's class, in whatever order
// they appear.
void LogError(const IDataProvider &wrapper, std::string_view format, std::string_view key, std::string_view typeName,
              std::string_view method) {
    Norvex::Services::GetLogger(Type::OfObject(wrapper))
        .Error({Format(format, key, typeName, ClassOf(wrapper)) + " | Message: " + MessageOf(std::current_exception()),
                Norvex::CallSite(method, std::source_location::current())});
}

}

// Marks the source too, which is why isShared is mutable. If only the copy were marked, a change
// to the source would show up in the copy.
DataTreeWrapper::DataTreeWrapper(const DataTreeWrapper &other) : additionalData(other.additionalData), isShared(true) {
    other.isShared = true;
}

DataTreeWrapper &DataTreeWrapper::operator=(const DataTreeWrapper &other) {
    additionalData = other.additionalData;
    isShared = other.isShared = true;
    return *this;
}

// Drops the tree that the wrapper had before, then keeps the keys for which the object's own type
// has no field.
void DataTreeWrapper::ReadRest(const Dictionary &data) {
    const Type &type = Type::OfObject(*this);
    additionalData = Dictionary();
    for (const auto &[key, value] : data)
        if (!type.FindField(key))
            additionalData.Set(key, value);
    // The lists and dictionaries among the values still belong to "data", so the next change has to copy them.
    isShared = true;
}

void DataTreeWrapper::Put(std::string_view key, Value value) {
    if (!additionalData)
        additionalData = Dictionary();
    else if (isShared)
        additionalData = Value(additionalData).Clone().AsDictionary();
    // The tree now belongs to this wrapper alone, so of two writes in a row only the first clones.
    isShared = false;
    additionalData.Set(key, std::move(value));
}

void ObjectDataWrapper::LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const {
    LogError(*this,
             purpose == Purpose::Check
                 ? "Exception thrown trying to check if object named {0} of type {1} exists in object of type {2}"
                 : "Exception thrown trying to get object named {0} of type {1} from object of type {2}",
             key, typeName, "TryConvertToType");
}

void ObjectDataWrapper::Store(std::string_view key, const std::string &typeName,
                              const std::function<Value()> &makeValue) {
    // makeValue runs before Put changes anything, so a failed conversion leaves the old value in
    // place.
    try {
        Put(key, makeValue());
    } catch (const Error &) {
        LogError(*this, "Exception thrown trying to set value of type {1} at key {0} in object of type {2}", key,
                 typeName, "SetData");
        throw;
    }
}

void JObjectDataWrapper::LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const {
    LogError(*this,
             purpose == Purpose::Check
                 ? "Exception thrown trying to check if JToken named {0} of type {1} exists in JObject of type {2}"
                 : "Exception thrown trying to get JToken named {0} of type {1} from JObject of type {2}",
             key, typeName, "TryConvertToType");
}

void JObjectDataWrapper::Store(std::string_view key, const std::string &typeName,
                               const std::function<Value()> &makeValue) {
    // Without a tree the value isn't even made, so a conversion that would fail isn't logged
    // either.
    if (!HasTree())
        return;
    try {
        Put(key, makeValue());
    } catch (const Error &) {
        LogError(*this, "Exception thrown tyring to set value of type {1} at key {0} in JObject of type {2}", key,
                 typeName, "SetData");
    }
}

}
