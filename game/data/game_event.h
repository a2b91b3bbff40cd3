#pragma once

#include <array>
#include <cstdint>

namespace heron {

// The events that the game posts itself. Their table tells what is said and given because of them;
// it has others, which come by their conditions. Behind some stands what replaces {0} and {1} in
// the texts, and the parameters. Opened and Left are about the menu of that name, for the first
// time.
struct GameEvent {
    enum Id : int32_t {
        NoSeat = 44,

        GameEnds = 101,  // shop, last year
        BestScore,       // the final score
        NoBestScore,     // the same, the best shop, its score
        LessonsKept,     // contests won, title of the shop, two remarks
        LittleMoney,     // $0 = help
        OrdersLost,

        StaffFull = 113,  // an applicant's name
        NextApplicant,

        DishBegun = 117,  // its main ingredient
        NothingToCookWith,
        DishInWork,  // percent done

        NobodyInvents = 123,
        AllAway,

        TooManyDishes = 129,

        OpenedMarket = 136,
        LeftMarket,
        OpenedMainIngredient,

        Bought = 140,
        SoldOut,
        Present,  // item, number of it
        OpenedItemIngredients,
        OpenedUseOnFood,

        LandOpened = 154,
        OpenedContestDish,
        DishLacksSomething,  // what it lacks
        ContestEntered,      // dish
        ContestBegins,       // contest, employee who goes
        NobodyGoes,          // contest
        ContestWon,          // contest, prize; $0 = prize, $1 = its account
        LostAgain,           // contest, what its judges missed
        OpenedBuild,

        FirstSeated = 170,

        ReviewHeld = 172,
        ReviewPlace,   // "1st", a remark
        BestDish,      // dish
        BestEmployee,  // his name
        OpenedStartDish,
        AdditionsWanted,  // dish
        DishReady,        // dish
        AdditionsMade,    // dish

        LevelCapRaised = 181,  // old, new
        CampaignRuns,          // another one of its group
        OpenedPickHelper,
        EmptyLarder,

        LeftCampaigns = 188,
        OpenedHouseDishes,

        LeftHungry = 193,
        FirstTip,
        FirstThing,  // for guests, that is finished: its name

        GoodCustomer = 197,
        BestCustomer,
        SummerPapers,

        CookAtDoor = 204,  // his profile
        OwnDishes,
        RowOfDishes,  // in the review
        RowOfAmusements,
        RowOfStaff,
        RowOfFame,
        FirstPlayer,      // thing that he plays with
        FiftyDrawn,       // guests who came in from the street
        FromPlayToPlate,  // thing that the guest played with
        BetterThing,
        FirstClosing,  // dishes, money

        FirstPoints = 228,
        MorePoints,

        FirstLoss = 235,  // contest, what its judges missed
        NoKitchen,
        WrongDish,
        NightVisitor,  // his name
        GameGoesOn,
        FirstReview,

        FirstWin = 248,

        LandInView = 251,
        ThirdLoss,  // in a row
        ContestWaits,
        TooHard,

        Hired = 300,  // employee; one of three
        LastHired = 302,

        Dismissed = 320,  // employee; one of four
        LastDismissed = 323,

        LongLine,  // at a reception, beside free seats

        PointsLost = 352,     // more come than the shop can keep
        SeatsAreFull,         // and a campaign would bring a crowd
        NoRoomForApplicants,  // whom a campaign would bring
        EndsTooLate,          // whatever he begins, for the final score
        KitchenNotReady,
        CrowdLeaves,     // soon, and a campaign would bring one
        KitchenAllowed,  // NoKitchen, once one may be built
    };

    // All of them: the first and the last of each row above.
    static constexpr std::array<std::array<Id, 2>, 24> Rows = {
        {{NoSeat, NoSeat},
         {GameEnds, OrdersLost},
         {StaffFull, NextApplicant},
         {DishBegun, DishInWork},
         {NobodyInvents, AllAway},
         {TooManyDishes, TooManyDishes},
         {OpenedMarket, OpenedMainIngredient},
         {Bought, OpenedUseOnFood},
         {LandOpened, OpenedBuild},
         {FirstSeated, FirstSeated},
         {ReviewHeld, AdditionsMade},
         {LevelCapRaised, EmptyLarder},
         {LeftCampaigns, OpenedHouseDishes},
         {LeftHungry, FirstThing},
         {GoodCustomer, SummerPapers},
         {CookAtDoor, FirstClosing},
         {FirstPoints, MorePoints},
         {FirstLoss, FirstReview},
         {FirstWin, FirstWin},
         {LandInView, TooHard},
         {Hired, LastHired},
         {Dismissed, LastDismissed},
         {LongLine, LongLine},
         {PointsLost, KitchenAllowed}}};
};

// Scenes of the stories that the game asks for later, by the numbers behind their titles.
struct StoryEvent {
    enum Id : int32_t {
        HeronCame = 1,
        HeronGotScarf = 15,
        HeronLeft = 22,
        HeronCameBack,

        // The mayor comes. Before that the shop has no new title.
        SnackBar = 125,
        Diner,
        Restaurant,
        FamousHouse,
        Legend = 130,

        QuietWhile = 163,  // sets the mark `quiet`, and takes it back
    };

    static constexpr std::array All{HeronCame, HeronGotScarf, HeronLeft,  HeronCameBack,
                                    SnackBar,  Diner,         Restaurant, FamousHouse,
                                    Legend,    QuietWhile};
};

}  // namespace heron
