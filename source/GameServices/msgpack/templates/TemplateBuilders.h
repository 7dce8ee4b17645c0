#pragma once

#include "GameServices/msgpack/templates/Members.h"

namespace gs::msgpack {

class TemplateRegistry;

// Makes the templates that write and read values of related types, such as all enumerations.
class TemplateBuilder {
public:
    virtual ~TemplateBuilder() = default;

    // Whether the builder can make the type's template. With requireAttribute, a class must carry a
    // MessagePackAttribute or a MessagePackTemplateAttribute itself.
    virtual bool matchType(const DataType &type, bool requireAttribute) const = 0;
    virtual std::shared_ptr<const Template<>> buildTemplate(const DataType &type) const = 0;
    // Builds a template that writes these members. The type must be a class.
    virtual std::shared_ptr<const Template<>> buildTemplate(const DataType &type, const MemberList &flist) const = 0;
    // Templates are not kept in files: writeTemplate throws a NotImplementedError, and loadTemplate returns null.
    virtual void writeTemplate(const DataType &type, std::string_view directoryName) const = 0;
    virtual std::shared_ptr<const Template<>> loadTemplate(const DataType &type) const = 0;
};

class AbstractTemplateBuilder : public TemplateBuilder {
public:
    explicit AbstractTemplateBuilder(TemplateRegistry &registry) : registry(registry) {}

    bool matchType(const DataType &type, bool requireAttribute) const final;
    using TemplateBuilder::buildTemplate;
    std::shared_ptr<const Template<>> buildTemplate(const DataType &type, const MemberList &flist) const override;
    void writeTemplate(const DataType &type, std::string_view directoryName) const final;
    std::shared_ptr<const Template<>> loadTemplate(const DataType &) const final { return nullptr; }

protected:
    virtual bool accepts(const DataType &type, bool requireAttribute) const = 0;

    TemplateRegistry &registry;
};

// Builds the templates of std::array, and of a std::vector of a primitive type.
class ArrayTemplateBuilder final : public AbstractTemplateBuilder {
public:
    using AbstractTemplateBuilder::AbstractTemplateBuilder;
    std::shared_ptr<const Template<>> buildTemplate(const DataType &type) const override;

private:
    bool accepts(const DataType &type, bool requireAttribute) const override;
};

class ListTemplateBuilder final : public AbstractTemplateBuilder {
public:
    using AbstractTemplateBuilder::AbstractTemplateBuilder;
    std::shared_ptr<const Template<>> buildTemplate(const DataType &type) const override;

private:
    bool accepts(const DataType &type, bool requireAttribute) const override;
};

class DictionaryTemplateBuilder final : public AbstractTemplateBuilder {
public:
    using AbstractTemplateBuilder::AbstractTemplateBuilder;
    std::shared_ptr<const Template<>> buildTemplate(const DataType &type) const override;

private:
    bool accepts(const DataType &type, bool requireAttribute) const override;
};

class EnumTemplateBuilder final : public AbstractTemplateBuilder {
public:
    using AbstractTemplateBuilder::AbstractTemplateBuilder;
    std::shared_ptr<const Template<>> buildTemplate(const DataType &type) const override;

private:
    bool accepts(const DataType &type, bool requireAttribute) const override;
};

// The builders, in the order in which they are asked.
class TemplateBuilderChain {
public:
    explicit TemplateBuilderChain(TemplateRegistry &registry) { reset(registry); }

    void reset(TemplateRegistry &registry);
    const TemplateBuilder *select(const DataType &type, bool requireAttribute) const;

private:
    std::vector<std::unique_ptr<TemplateBuilder>> templateBuilders;
};

}
