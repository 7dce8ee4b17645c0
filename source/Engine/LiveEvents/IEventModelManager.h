#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {

// Knows the models of all live events. It answers with none for one that is not there.
class IEventModelManager {
public:
    virtual ~IEventModelManager() = default;
    using Events = std::vector<IEventModel *>;

    // All other lists are in this order too.
    virtual Events AllEvents() const = 0;

    virtual IEventModel *GetEventById(std::string_view id) const;
    // A model of another class is a CastError.
    template <typename T>
    T *GetEventById(std::string_view id) const {
        IEventModel *model = GetEventById(id);
        T *found = dynamic_cast<T *>(model);
        if (model && !found)
            throw CastError(Type::OfObject(*model).FullName() + " is not a " + Type::Of<T>().FullName());
        return found;
    }

    // Also those of derived classes.
    template <typename T>
    std::vector<T *> GetEventsByType() const {
        std::vector<T *> found;
        for (IEventModel *model : AllEvents()) {
            if (T *fitting = dynamic_cast<T *>(model))
                found.push_back(fitting);
        }
        return found;
    }
    template <typename T>
    T *GetFirstEventByType() const {
        const std::vector<T *> found = GetEventsByType<T>();
        return found.empty() ? nullptr : found.front();
    }
    // Exactly of this class.
    Events GetEventsByType(const Type &type) const;
    IEventModel *GetFirstEventByType(const Type &type) const;
    // By the name of their class, without a namespace.
    Events GetEventsByTypeName(std::string_view typeName) const;
    IEventModel *GetFirstEventByTypeName(std::string_view typeName) const;
};

}
