#pragma once

#include "GameServices/msgpack/templates/TemplateBuilders.h"

namespace gs::msgpack {

// Makes the templates that write a described class as a map of its fields, inherited ones too, sorted by key. Reading
// skips unknown keys; members whose keys are missing keep their values. See also Attributes.h.
class ReflectionTemplateBuilder final : public AbstractTemplateBuilder {
public:
    class ReflectionMemberTemplate;
    class ReflectionClassTemplate;

    using AbstractTemplateBuilder::AbstractTemplateBuilder;

    std::shared_ptr<const Template<>> buildTemplate(const DataType &type) const override;
    std::shared_ptr<const Template<>> buildTemplate(const DataType &type, const MemberList &flist) const override;
    std::shared_ptr<const Template<>> buildTemplate(const DataType &type, MemberSet members) const;

private:
    bool accepts(const DataType &type, bool requireAttribute) const override;
};

// The functions of this template are given the object that has the member, not the member's value.
class ReflectionTemplateBuilder::ReflectionMemberTemplate final : public Template<> {
public:
    ReflectionMemberTemplate(const Member &member, const Template<> &valueTemplate)
        : member(member), valueTemplate(valueTemplate) {}

private:
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;
    void visit(const Slot &object, bool changes, const std::function<void(const Slot &value)> &action) const;

    const Member &member;
    const Template<> &valueTemplate;
};

class ReflectionTemplateBuilder::ReflectionClassTemplate final : public Template<> {
public:
    ReflectionClassTemplate(const Type &targetClass, MemberSet members)
        : targetClass(targetClass), members(std::move(members)) {}

    std::shared_ptr<void> makeValue(const DataType &type) const override { return makeObject(type, targetClass); }

private:
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;
    Slot objectIn(const Slot &slot) const;
    const Member *find(std::string_view key) const;
    [[noreturn]] void failIn(const Member &member, const MessagePackException &error) const;

    const Type &targetClass;
    const MemberSet members;
};

}
