#pragma once

#include <string>
#include <vector>

namespace gs::crm::v3::actions::mappers {

// Which class is the server's kind of action.
class CustomerRelationshipActionDefinition {
public:
    CustomerRelationshipActionDefinition(std::string type, std::string classname)
        : type(std::move(type)), classname(std::move(classname)) {}

    const std::string &GetActionType() const { return type; }
    const std::string &GetClassname() const { return classname; }

private:
    std::string type;
    std::string classname;
};

// Adds the game's own kinds of actions to the client's, or puts them in their place.
class CustomerRelationshipActionsMapper {
public:
    virtual ~CustomerRelationshipActionsMapper() = default;
    virtual std::vector<CustomerRelationshipActionDefinition> GetDefinitions() const = 0;
};

}
