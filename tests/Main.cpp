#include "CopiedTest.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Random.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>

namespace {

// Makes testing::TempDir() a folder of this run alone, so that the same tests may run several times at once. What the
// program caches goes there too.
class OwnTempDir {
public:
    OwnTempDir() {
        if (!mkdtemp(folder.data()))
            return;
        setenv("TEST_TMPDIR", (folder + "/").c_str(), true);
        setenv("XDG_CACHE_HOME", (folder + "/cache").c_str(), true);
    }
    ~OwnTempDir() {
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }

private:
    std::string folder = testing::TempDir() + "tarrowby-tests-XXXXXX";
};

// Lets every test start with process-wide state of its own, and with the same random numbers in each run, or what fails
// once might not fail again. --gtest_random_seed=N tries others.
class ProcessStateReset : public testing::EmptyTestEventListener {
    void OnTestSuiteStart(const testing::TestSuite &suite) override {
        if (!CopiedTests::ClassOf(suite))
            CopiedTests::EndModel();
    }
    void OnTestStart(const testing::TestInfo &) override { SharedRandom().Seed(GTEST_FLAG_GET(random_seed)); }
    void OnTestEnd(const testing::TestInfo &) override {
        if (!CopiedTests::model)
            ResetProcessState();
    }
};

struct ModelsEnd : testing::Environment {
    void TearDown() override { CopiedTests::EndModel(); }
};

// GoogleTest would deal out single tests to processes that share the work. But those of a fixture may share what takes
// long to make. So these are whole fixtures, except for tests with a parameter, which are long. All that go on from the
// same model keep to processes of their own, so that it is made in few.
void TakeOwnShare() {
    const char *own = std::getenv("TEST_SHARE"), *all = std::getenv("TEST_SHARES");
    if (!own || !all)
        return;
    struct Part {
        int weight;
        std::string name;
    };
    struct Group {
        std::vector<Part> parts;
        int weight = 0;
        // How heavy the parts of each process are.
        std::vector<int> loads = {0};
    };
    std::map<std::string_view, Group> groups;
    for (int i = 0; i < testing::UnitTest::GetInstance()->total_test_suite_count(); ++i) {
        const testing::TestSuite &suite = *testing::UnitTest::GetInstance()->GetTestSuite(i);
        const CopiedTests::CopiedClass *copied = CopiedTests::ClassOf(suite);
        Group &group = groups[copied ? copied->model->name() : ""];
        const auto add = [&](int weight, const std::string &name) {
            group.parts.push_back({weight, name});
            group.weight += weight;
        };
        const std::string name = suite.name();
        if (!suite.GetTestInfo(0)->value_param())
            add(suite.total_test_count() * (copied ? copied->weight : 1), name + ".*");
        for (int test = 0; test < suite.total_test_count() && suite.GetTestInfo(test)->value_param(); ++test)
            add(12, name + "." + suite.GetTestInfo(test)->name());
    }
    for (size_t count = groups.size(); count < std::stoul(all); ++count) {
        const auto loadOf = [](const auto &group) { return group.second.weight / double(group.second.loads.size()); };
        std::ranges::max_element(groups, {}, loadOf)->second.loads.push_back(0);
    }
    // The largest come first, each goes to the process with the least.
    std::string others = "-";
    size_t firstOfGroup = 0;
    for (auto &[model, group] : groups) {
        std::ranges::stable_sort(group.parts, std::ranges::greater(), &Part::weight);
        for (const auto &[weight, name] : group.parts) {
            const auto least = std::ranges::min_element(group.loads);
            *least += weight;
            if ((firstOfGroup + size_t(least - group.loads.begin())) % std::stoul(all) != std::stoul(own))
                others += name + ":";
        }
        firstOfGroup += group.loads.size();
    }
    GTEST_FLAG_SET(filter, others);
}

}

// What the address sanitizer asks for. To catch late accesses, freed memory stays out of use until that much more has
// been freed; with the usual 256 MB the tests take a fourth longer. Giving memory back to the system takes a tenth.
// Twelve calls tell where memory came from.
extern "C" const char *__asan_default_options() {
    return "quarantine_size_mb=64:allocator_release_to_os_interval_ms=-1:malloc_context_size=12";
}

int main(int count, char **arguments) {
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(std::make_unique<ProcessStateReset>().release());
    testing::AddGlobalTestEnvironment(std::make_unique<ModelsEnd>().release());
    TakeOwnShare();
    const OwnTempDir ownTempDir;
    return RUN_ALL_TESTS();
}
