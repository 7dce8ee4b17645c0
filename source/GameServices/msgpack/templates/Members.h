#pragma once

#include "Foundation/Culture.h"
#include "GameServices/msgpack/templates/Attributes.h"
#include "GameServices/msgpack/templates/Template.h"

#include <map>

namespace gs::msgpack {

// One member of a class that is written as a map.
class Member {
public:
    explicit Member(MemberOption option = MemberOption::IGNORE) : option(option) {}
    virtual ~Member() = default;

    virtual std::string getMemberName() const = 0;
    virtual const FieldType &getMemberType() const = 0;
    virtual const Type &getDeclaringType() const = 0;
    // get and set throw a MessagePackException if they fail.
    virtual Value get(Instance target) const = 0;
    virtual void set(Instance target, const Value &value) const = 0;
    // The place of the value in memory; empty for a member that only has a getter and a setter.
    virtual Place placeIn(Instance target) const { return {}; }

    // The key under which the member is written.
    std::string getName() const { return overrideName ? *overrideName : getMemberName(); }
    std::string getTypeName() const { return DataType(getMemberType()).Name(); }
    void setOverrideName(std::optional<std::string> name) { overrideName = std::move(name); }

    MemberOption getOption() const { return option; }
    void setOption(MemberOption value) { option = value; }
    bool isAvailable() const { return option != MemberOption::IGNORE; }
    bool isOptional() const { return option == MemberOption::OPTIONAL; }
    bool isNotNullable() const { return option == MemberOption::NOTNULLABLE; }

    // The template that writes and reads the member. It is given the object that has the member, not the member's
    // value.
    const Template<> *getTemplate() const { return memberTemplate.get(); }
    void setTemplate(std::shared_ptr<const Template<>> value) { memberTemplate = std::move(value); }
    // A template for the member's value, which replaces the template of its type. May be null.
    const Template<> *getOverrideTemplate() const { return overrideTemplate.get(); }
    void setOverrideTemplate(std::shared_ptr<const Template<>> value) { overrideTemplate = std::move(value); }

private:
    std::optional<std::string> overrideName;
    std::shared_ptr<const Template<>> memberTemplate;
    std::shared_ptr<const Template<>> overrideTemplate;
    MemberOption option;
};

// The members by their keys, in the order in which they are written.
using MemberSet = std::map<std::string, std::unique_ptr<Member>, CultureLess>;

class FieldMember final : public Member {
public:
    FieldMember(const Foundation::Field &field, MemberOption option) : Member(option), field(field) {}

    const Foundation::Field &Field() const { return field; }
    std::string getMemberName() const override { return field.name; }
    const FieldType &getMemberType() const override { return *field.type; }
    const Type &getDeclaringType() const override { return *field.declarer; }
    Value get(Instance target) const override;
    void set(Instance target, const Value &value) const override;
    Place placeIn(Instance target) const override;

private:
    const Foundation::Field &field;
};

class PropertyMember final : public Member {
public:
    PropertyMember(const Foundation::Property &property, MemberOption option) : Member(option), property(property) {}

    const Foundation::Property &Property() const { return property; }
    std::string getMemberName() const override { return property.name; }
    const FieldType &getMemberType() const override { return *property.type; }
    const Type &getDeclaringType() const override { return *property.declarer; }
    Value get(Instance target) const override;
    void set(Instance target, const Value &value) const override;

private:
    const Foundation::Property &property;
};

// A name for which there is no member.
class IgnoredMember final : public Member {
public:
    explicit IgnoredMember(std::string name, MemberOption option = MemberOption::IGNORE)
        : Member(option), name(std::move(name)) {}

    std::string getMemberName() const override { return name; }
    const FieldType &getMemberType() const override { refuse("get type"); }
    const Type &getDeclaringType() const override { refuse("get declaring type"); }
    Value get(Instance) const override { refuse("get value"); }
    void set(Instance, const Value &) const override { refuse("set value"); }

private:
    [[noreturn]] void refuse(const char *action) const;

    std::string name;
};

// Lists the properties and fields of a class that are written and read. Without such a list, the fields' marks decide.
class MemberList {
public:
    struct Member {
        const std::optional<std::string> &getName() const { return name; }
        MemberOption getOption() const { return option; }
        bool isAvailable() const { return option != MemberOption::IGNORE; }

        std::optional<std::string> name;
        MemberOption option = MemberOption::IGNORE;
    };

    void add(std::string name, MemberOption option = MemberOption::DEFAULT) {
        put(list.size(), std::move(name), option);
    }
    // Puts a member at the index. Earlier indices that have no member yet get one that is ignored.
    void put(size_t index, std::string name, MemberOption option = MemberOption::DEFAULT);
    const std::vector<Member> &getList() const { return list; }

private:
    std::vector<Member> list;
};

}
