// In which order day, month and year stand in a date that somebody writes: what the signs between them tell,
// the picture in which a column shows its dates, and the user's country.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace zve {

// As "dmy", the likeliest first. Several where the date may be meant in either; none where nobody writes
// dates so.
struct DateOrders {
    std::vector<std::string> all;
    // The column and the country differ in where the year stands: those are the first two, and people have
    // the habit of either. The last one is that of people elsewhere, which makes a date doubtful here.
    bool areOfTwoHabits = false;
};

// A picture that lacks the day or the month tells nothing.
DateOrders ordersOf(std::string_view date, std::string_view picture);

// Whether a date that begins so may have another order than the picture.
bool mayLeaveOrderOf(std::string_view picture, std::string_view begun);

// Parts the date as it is parted already, so that only this order comes into question.
std::string pictureInOrder(std::string_view order, std::string_view date);

}  // namespace zve
