#include "CommonSdk/Utils/JsonExtensions.h"

#include "CommonSdk/Utils/DeterministicJsonSerializer.h"
#include "Foundation/Json.h"

namespace Kelvane::CommonSdk::Detail {

namespace {

class RecordWriter : public WriteContext {
public:
    RecordWriter(const JsonSettings &settings, bool isFull) : settings(settings), isFull(isFull) {}

    Value ReferenceTo(const Object &) override {
        throw InvalidOperationError("Records cannot refer to objects of the engine layer");
    }
    bool Includes(const Field &field, const Value &value) const override {
        return isFull || !value.IsNull() || !(settings.omitsNulls || field.marks.Find<OmitNull>());
    }
    bool NamesEnums() const override { return settings.namesEnums; }

private:
    const JsonSettings &settings;
    bool isFull;
};

class RecordReader : public ReadContext {
public:
    // The first thing that did not fit, with its place; empty when all did.
    const std::string &Problem() const { return problem; }

    Object *FindReference(const Value &, const Type &) override {
        Report("Records cannot refer to objects of the engine layer");
        return nullptr;
    }
    void Report(const std::string &newProblem) override {
        if (problem.empty())
            problem = Path().empty() ? newProblem : PathText() + ": " + newProblem;
    }
    void ReadField(Instance object, const Field *field, const Value &value) override {
        if (!field)
            return;
        if (!value.IsNull()) {
            ReadContext::ReadField(object, field, value);
            return;
        }
        try {
            object.At(*field).Set(value);
        } catch (const CastError &) {
            // This kind of member cannot be none.
        }
    }

private:
    std::string problem;
};

}

Value WriteRecord(const FieldType &type, const void *place, const JsonSettings &settings) {
    RecordWriter writer(settings, false);
    return type.Write(place, writer);
}

std::string FullJsonString(const FieldType &type, const void *place) {
    const JsonSettings settings{.namesEnums = true};
    RecordWriter writer(settings, true);
    return Json::Stringify(type.Write(place, writer), true);
}

void ReadRecord(const FieldType &type, void *place, const Value &tree) {
    RecordReader reader;
    type.Read(place, tree, reader);
    if (!reader.Problem().empty())
        throw FormatError(reader.Problem());
}

std::string FormatJson(const Value &tree, AdvancedFormatting formatting) {
    if (formatting == AdvancedFormatting::Deterministic)
        return DeterministicJsonSerializer(tree, DeterministicJsonSerializer::ThingToDo::SerializeOnly).ToString();
    return Json::Stringify(tree, formatting == AdvancedFormatting::Indented);
}

Value ParseJson(std::string_view text) { return Json::Parse(text); }

}
