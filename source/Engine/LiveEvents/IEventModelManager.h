#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {

// Knows the models of all live events. Its functions return null for a model that doesn't exist.
class IEventModelManager {
public:
    virtual ~IEventModelManager() = default;
    using Events = std::vector<IEventModel *>;

    // Returns all models. The other functions that return lists keep this order.
    virtual Events AllEvents() const = 0;

    virtual IEventModel *GetEventById(std::string_view id) const;
    // Throws a CastError if the model has another class.
    template <typename T>
    T *GetEventById(std::string_view id) const {
        IEventModel *model = GetEventById(id);
        T *found = dynamic_cast<T *>(model);
        if (model && !found)
            throw CastError(Type::OfObject(*model).FullName() + " is not a " + Type::Of<T>().FullName());
        return found;
    }

    // Returns the models of this class and of its subclasses.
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
    // Returns only models of exactly this class.
    Events GetEventsByType(const Type &type) const;
    IEventModel *GetFirstEventByType(const Type &type) const;
    // Takes the name of a class, without its namespace.
    Events GetEventsByTypeName(std::string_view typeName) const;
    IEventModel *GetFirstEventByTypeName(std::string_view typeName) const;
};

}
