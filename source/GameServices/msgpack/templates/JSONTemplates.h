#pragma once

#include "GameServices/msgpack/templates/Template.h"

// Writes and reads data trees as MessagePack. The types of integers are lost: a small int64 is read back as an int32.
namespace gs::msgpack {

class JSONValueTemplate;

class JSONArrayTemplate final : public AbstractTemplate<List> {
public:
    explicit JSONArrayTemplate(const JSONValueTemplate &valueTemplate) : valueTemplateInstance(valueTemplate) {}

    void write(Packer &packer, const List &list, bool required = false) const override;
    List read(Unpacker &unpacker, List to, bool required = false) const override;
    List fromObject(const Value &source, List to, bool required = false) const override;

private:
    const JSONValueTemplate &valueTemplateInstance;
};

// Writes the keys in the order of CompareCulture, so that equal trees give equal bytes. The patches of gs::xform need
// this order, too.
class JSONObjectTemplate : public AbstractTemplate<Dictionary> {
public:
    explicit JSONObjectTemplate(const JSONValueTemplate &valueTemplate) : valueTemplateInstance(valueTemplate) {}

    void write(Packer &packer, const Dictionary &dictionary, bool required = false) const override;
    Dictionary read(Unpacker &unpacker, Dictionary to, bool required = false) const final;
    Dictionary fromObject(const Value &source, Dictionary to, bool required = false) const final;

protected:
    template <typename Entries>
    void writeEntries(Packer &packer, size_t count, const Entries &entries, bool required) const;

private:
    const JSONValueTemplate &valueTemplateInstance;
};

// Writes the keys in the dictionary's own order.
class JSONObjectTemplateRaw final : public JSONObjectTemplate {
public:
    using JSONObjectTemplate::JSONObjectTemplate;

    void write(Packer &packer, const Dictionary &dictionary, bool required = false) const override;
};

class JSONValueTemplate final : public AbstractTemplate<Value> {
public:
    // Sorts the keys of dictionaries when it writes them, unless `raw` is true.
    explicit JSONValueTemplate(bool raw = false);
    static const JSONValueTemplate &instance();
    static const JSONValueTemplate &instanceRaw();

    void write(Packer &packer, const Value &value, bool required = false) const override;
    Value read(Unpacker &unpacker, Value to, bool required = false) const override;
    // Copies the lists and dictionaries of the tree, but not the values in them.
    Value fromObject(const Value &source, Value to, bool required = false) const override;

private:
    const JSONArrayTemplate arrayTemplateInstance;
    const std::unique_ptr<const JSONObjectTemplate> objectTemplateInstance;
};

}
