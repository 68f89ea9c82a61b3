// Properties as hosts read and write them in their own types.
#include <gtest/gtest.h>

#include "tests/host/made_up_object.h"

TEST(TypedValues, AreReadFromThePropertysText) {
    EventLog log;
    MadeUpObject report("report", log);
    MadeUpProperty& property = report.add("Width", "");
    struct Reading {
        const char* text;
        long number;
        std::optional<bool> flag;
    };
    for (const auto& [text, number, flag] : {Reading{"-12.5 units", -12, {}}, Reading{"TRUE", 0, true},
                                             Reading{"false", 0, false}, Reading{"yes", 0, {}}}) {
        property.value = text;
        long told = 99;
        EXPECT_EQ(property.GetValueAsLong(&told), S_OK);
        EXPECT_EQ(told, number) << text;
        for (const bool before : {false, true}) {
            bool isOn = before;
            EXPECT_EQ(property.GetValueAsBool(&isOn), flag ? S_OK : E_FAIL) << text;
            EXPECT_EQ(isOn, flag.value_or(before)) << text;
        }
    }
    property.readable = false;
    long told = 99;
    EXPECT_EQ(property.GetValueAsLong(&told), E_FAIL);
    EXPECT_EQ(told, 99);
}
