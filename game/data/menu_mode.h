#pragma once

#include <cstdint>

namespace heron {

// All menus and messages of the shop. The comments tell what ScreenRequest::about holds where
// the rules ask for one.
enum class MenuMode : int32_t {
    // 0
    Conversation,  // conversation, then words whose text replaces {0} in it; see OwnLines
    Message,       // message
    MainMenu,
    ManageMenu,
    InfoMenu,
    SystemMenu,
    CampaignMenu,
    PicturePages,  // row of pages
    Settings,
    Help,

    // 10
    Save,
    PagedText,  // message, then words as above
    Pause,      // nothing to see for a number of frames
    FinalScore,
    Spare14,
    LinkMessage,
    SlotMenu,
    ThreeWay,
    Build,
    StaffList,

    // 20
    Applicants,  // characters
    Dismissal,
    ThingPage,
    Tasting,  // the dish in the test kitchen
    DishPage,
    PlatePage,
    ConfirmDish,
    TrainIngredient,
    Developers,
    NewDish,

    // 30
    ReplaceDish,
    NewGuest,       // character
    NewThing,       // furniture type, 1 = further pieces of it
    NewIngredient,  // ingredient
    NewContainer,   // container
    PersonPage,
    ShopReport,
    MainIngredient,
    CheckIngredient,
    StartDish,

    // 40
    PickAddition,
    IngredientTable,
    Market,
    ItemIngredients,
    ItemIngredient,
    UseOnFood,
    FoodResult,
    UseOnThing,
    ThingResult,
    PickWorker,

    // 50
    Contests,
    Online,  // all menus that ask the server
    PickHelper,
    StaffUp,  // character, his four skills and his wage before
    IngredientUp,
    HouseDishes,
    PickDish,
    Dishes,
    Review,
    PickContainer,

    // 60
    Invest,     // the dish in the test kitchen
    Additions,  // the same
    Campaigns,
    EmployeePage,
    Changes,
    Ingredients,
    GuestBook,
    Upkeep,
    ContestDish,
    DishMenu,

    // 70
    BestThings,
    DishInWork,
    Info,

    Count
};

constexpr auto MenuModeCount = static_cast<int32_t>(MenuMode::Count);

}  // namespace heron
