/*
 * Times finding a type by name among 300 registered samples, against an std::unordered_map with
 * the same names, and finding the type of an object. The timed loops over names do 300 lookups per
 * iteration, so the figures are per round and not per lookup.
 */
#include "Foundation/Describe.h"

#include <benchmark/benchmark.h>

#include <unordered_map>

namespace {

// Each number makes a distinct class, so one template yields as many types as needed.
template <int number>
struct Sample {
    int field = number;
    static void Describe(TypeDescription<Sample> type) { type.template Field<&Sample::field>("field"); }
};

constexpr int sampleCount = 300;

// Registers the types Tests.Samples.Sample0 and so on, and returns their names.
const std::vector<std::string> &SampleNames() {
    static const std::vector<std::string> names = []<int... numbers>(std::integer_sequence<int, numbers...>) {
        // Made before the registrations and therefore destroyed after them, as they are given
        // these strings.
        static const std::vector<std::string> all{"Tests.Samples.Sample" + std::to_string(numbers)...};
        // Static, so that the types stay registered after the lambda has returned.
        [[maybe_unused]] static const TypeRegistration registrations[] = {
            {Foundation::Detail::sourceOf<Sample<numbers>>, all[numbers], __FILE__}...};
        return all;
    }(std::make_integer_sequence<int, sampleCount>());
    return names;
}

void FindType(benchmark::State &state) {
    // Has to come before the first Type::Find, since this call registers the types.
    const std::vector<std::string> &names = SampleNames();
    for (auto _ : state)
        for (const std::string &name : names)
            benchmark::DoNotOptimize(Type::Find(name));
}
BENCHMARK(FindType);

void FindType_Std(benchmark::State &state) {
    const std::vector<std::string> &names = SampleNames();
    std::unordered_map<std::string, const Type *> types;
    for (const std::string &name : names)
        types[name] = Type::Find(name);
    for (auto _ : state)
        for (const std::string &name : names)
            benchmark::DoNotOptimize(types.find(name)->second);
}
BENCHMARK(FindType_Std);

void FindTypeOfObject(benchmark::State &state) {
    // Held through its base class, so that the type has to be found from the object while running.
    const std::unique_ptr<ArgumentSource> object = [] {
        struct None : ArgumentSource {
            std::shared_ptr<void> Resolve(const Type &) override { return nullptr; }
        };
        return std::make_unique<None>();
    }();
    for (auto _ : state)
        benchmark::DoNotOptimize(&Type::OfObject(*object));
}
BENCHMARK(FindTypeOfObject);

}
