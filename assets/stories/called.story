# What the game itself calls, and what others tell.

No seat
when game: no seat
Somebody: Hello? Is there really no free seat?
Juno: No. Whatever looks empty is promised to somebody, or nobody can get there.
  And now everybody is looking at me.
Juno: People sit along the straight parts of the lane, never at corners.
  So long sides mean more seats. Leave some floor free beside it!
Juno: Menu, Build, Lane. Lay a second one partly over the first, and they grow together.

The queue
when game: long line
Juno: Look! They queue at the reception, and our seats are free.
Juno: Guests ask for a seat there, and later have their plates counted, one after the other.
  With one more reception it goes much faster. Menu, Build!

Fifteen years
# {0} the shop
when game: game ends
Juno: Fifteen years. I counted them on the wall behind the fridge.
Toto: Is that why the fridge was never quite straight?
Juno: Come. The whole street wants to know what became of {0}. Let's add it all up.

Best score
# {0} the score
when game: best score
Juno: {0} points! We never had more. I checked. Twice. With a pencil.
Finn: I knew a shop that had more. It was a whale, though.

A fine score
# {0} the score, {1} the best shop, {2} its score
when game: no best score
Juno: {0} points. {1} had {2}, but I would not swap a single day of it.
Toto: Could we swap the day with the eel in the piano?

Lessons kept
# {0} the contests won, {1} the title of the shop, {2} and {3} remarks
when game: lessons kept
Juno: The town hall keeps one line for each shop. Ours says: "{1}. Cups: {0}."
Juno: {2}
Juno: {3}
Juno: All that we learned here is written down.
  The next shop will know our things, our faces and our rice.

Money runs low
# $0 the help, {0} the shop
when game: little money
then money $0
Ravi: A letter for {0}! It is thick, it has no sender and it smells of soup.
Juno: There is money in it. And a note: "Every kitchen has a lean month. Mine had forty. Mo."
Juno: After forty years here she knows. She can do that once, not every year.
  Let's look at our running costs. Menu, Information, Shop report.
Juno: They are due each month, at a quarter to two in the night.
  In debt we stay open, but we can't buy anything.

Lost orders
when game: orders lost
Juno: That was the third order that nobody cooked in time.
  When the right plate does not come by, guests ask for it.
Juno: Then a cook needs a free moment. One more kitchen station inside the lane works wonders.
  So does a quicker cook.

Staff room full
# {0} who wants to work here
when game: staff full
Juno: {0} would start at once, but every hook in the staff room has an apron on it.
Juno: Somebody would have to go. Or we wait until we have room for one more.

Next, please
when game: next applicant
Toto: Next, please! I always wanted to say that.

An idea
# {0} the main ingredient
when game: dish begun
Somebody: {0}! I have an idea!
then mark stove

Nothing to cook with
when game: nothing to cook with
Juno: We have just run out of that. Pick something else, or ask again when it is back.

One pot at a time
# {0} how much is done
when game: dish in work
Juno: One dish at a time! The last idea is {0} percent done.

Nobody to invent
when game: nobody invents
Juno: Toto can stir, but he can't invent. He tried. We found the lid next door.
Juno: For new dishes we need an employee.
  Menu, Campaigns, Our people: a note on the door will bring some.

All away
when game: all away
Juno: Everybody is away on a course. Let's wait until one of them is home.

Thirty dishes
when game: too many dishes
Juno: Thirty inventions! The recipe book won't shut any more.
  If this one stays, another one has to go.

The market
when game: opened market, lesson
Greta: WELCOME TO MY MARKET! Fish, salt, things in crates! I am not shouting. This is how I talk!
Greta: Some are for seasoning, some bring you something new to cook, some you put in your shop.
  Read the label! New goods come when the ship does!

Leaving the market
when game: left market, lesson
Greta: Come back soon! And say hello to that heron. It owes me two herrings!
then
Juno: Seasoning goes into the cupboard. Menu, Dishes, choose a dish, then "Use an item".

Choosing the main part
when game: opened main ingredient, lesson
Juno: The main ingredient decides who will like the dish.
  The percentages tell us what to expect: more in season and with clever cooks.

Bought
when game: bought

Sold out
when game: sold out
Greta: SOLD OUT! Even the price tags! Pray for a ship!

A present
# {0} the item, {1} how many
when game: present
Juno: We got something! {0}: {1}. I put it in the cupboard behind the rice.

Something to season
# only a spare menu calls it, and "The first pinch" says the same
when game: opened item ingredients

The first pinch
when game: opened use on food, lesson
Juno: Goods from the market make an ingredient better, and with it each dish that uses it.
Juno: Not everything goes together, mind. We do not talk about the honey herring.

Land opened
when game: land opened
then wait 30
Selma: I hereby declare this piece of grass to be a piece of shop!
Juno: She brought scissors as long as an oar. There was no ribbon, so she cut the fence.

A dish for the judges
when game: opened contest dish, lesson
Juno: Now we choose the dish that goes to the contest.
  The pictures above the list are taste, looks, smell and filling. The paler one is, the less it counts.
Juno: A copy of it travels, in a basket, between two very cold hands.
  The real one stays on our menu.

Something lacks
# {0} what it lacks
when game: dish lacks something
Juno: That contest asks for something that we lack: {0}.
  Without it they won't even let us through the door.

Entered
# {0} the dish
when game: contest entered
Juno: I have put {0} on the list! The contest is next month, at nine in the morning.

The contest begins
# {0} the contest, {1} who goes
when game: contest begins
Juno: Today is the day: {0}! {1} is on the way with the basket.

Nobody can go
when game: nobody goes
Juno: The contest is today, and we have nobody who could go! The judges ate our entry form.

Contest won
# {0} the contest, {1} the prize, $0 and $1 the prize in numbers
when game: contest won
then money $0 account $1
Juno: We won! {0}! And the prize is {1}!

Lost again
# {0} the contest, {1} what the judges missed
when game: lost again
Juno: {0}: no cup this time, but warm soup.
  {1}

Time to build
when game: opened build, lesson
Juno: Here is all that we can build. Touch a thing twice to take it.
  Then touch the floor: that spot is marked. Touch the mark to build there.
Juno: For a lane, touch one corner, then the opposite one, then the mark.
  Cooks stand inside and face it, guests sit outside. "Turn" helps.
Juno: Time stands still while we build. But most things cost a little each month.
  And leave us a lane, a door and a reception!

A quiet while #163
when told
then mark quiet, wait 1,200, unmark quiet

No answer for a while #366
# told by each scene that comes `soon`, and by those that they should not follow at once
when told
then mark answer, wait 1,200, unmark answer

The first seat
when game: first seated, lesson
Somebody: A seat by the lane! So the food comes to me? I just sit here? Like a king?
Juno: Plates ride past. Whoever sees something good takes it, and pays at once.

Half-year review
when game: review held

Our place
# {0} the place, {1} a remark
when game: review place
Juno: We are {0}! {1}

Best dish
when game: best dish

Best employee
when game: best employee

Before we start
when game: opened start dish, lesson
Juno: Whoever has the best ideas stands at the table already. Just touch "Start"!
  But whoever invents can't cook at the lane meanwhile.
then wait 20
Juno: While somebody works on a dish, the test kitchen is busy.
  When the idea is nearly done, we can help with the points that are left.

More to add
when game: additions wanted
Juno: What else goes in?

A dish is ready
when game: dish ready
Juno: It is ready! Spoons, everybody.

Addition made
when game: additions made

More to learn
# {0} the old level, {1} the new one
when game: level cap raised
Juno: There is a new handbook on the shelf. Our people can now reach level {1}.
  Until today it was {0}.

One at a time
when game: campaign runs
Juno: One campaign of each kind at a time, please. When we had two, nobody knew which flag to wave.

A crowd for nothing
when game: seats are full
Juno: Our seats fill up as it is. More guests would only stand in the queue. First a longer lane!

Nearly closed
when game: crowd leaves
Juno: We close tonight, and a crowd goes home with the season. Let's wait until we open again.

No free hook
when game: no room for applicants
Juno: Every hook in the staff room has an apron on it.
  Whoever comes can only take somebody's place.

After the last evening
when game: ends too late
Juno: That ends after our last evening. By then the town hall has added us up.

Who goes?
when game: opened pick helper, lesson
Juno: Who shall go? Whoever does comes back better. Until then we have to manage without them.

An empty larder
when game: empty larder
Juno: We have nothing that fits a new dish. The market or a campaign will bring ingredients.

Campaigns looked at
when game: left campaigns, lesson
Juno: No hurry. Campaigns wait for us. Except for the ones that don't.

House dishes
when game: opened house dishes, lesson
Juno: House dishes are our favourites. Cooks make them more often than the others.
Juno: Put the dishes here that your guests love. Or the ones that you want them to love.

Hungry guests
when game: left hungry
Juno: Too many guests leave hungry. I gave the last one my sandwich.
Juno: No plate came, or none that they liked or could pay for.
  Eight seats need two kitchen stations with a cook at each. Other dishes help, too.

The first tip
when game: first tip
Toto: Somebody left money on the table and ran away!
Juno: That is a tip, Toto. Take the running shoes off again. You don't have to chase him.

The first thing for guests
# {0} the thing
when game: first thing, lesson
Juno: {0}: ready! Guests may use it before the meal or during it, and they pay for it!
Juno: Everything of this kind also makes our name a little better.
then mark fun

A good customer
when game: good customer
Greta: You have carried home fifty-five of my crates! I counted with herrings!
Greta: For you I'll look in the back of the stall. The golden whisk! Only for good customers!
then sell Golden whisk 1, deliveries 1

The best customer
when game: best customer
Greta: A hundred and fifty crates!
  You paid for my new roof, my boat and half of my sister's wedding!
Greta: Here. Take some of it back, before I get sentimental in public.
then money 150,000, deliveries 1

The summer papers
when game: summer papers
Tam: Extra! Extra! Half-year review at noon! Who is up, who is down?

A cook at the door
# {0} what his profile says
when game: cook at door
Somebody: Hello. I smelled a test kitchen. May I stay?
Juno: Nobody smells a test kitchen. It is not even dry yet.
Somebody: This is from my last boss.
Juno: "{0}"
Juno: You start today. There is an apron on the hook.

Our own dishes
when game: own dishes, lesson
Juno: Now we can invent our own dishes! Menu, Dishes, "New dish".
  Pick how it is served and the main ingredient. The rest is stirring.
then
Juno: Our new cook needs a place at the lane, too. Menu, Build: one more kitchen station inside it!
  Or touch an old one and choose "Employee".

Row of dishes
when game: row of dishes
Juno: Our best dish counts here: taste, looks, smell and filling together.

Row of amusements
when game: row of amusements
Juno: Our best thing for guests counts here: a game, a stall, whatever makes them smile.

Row of staff
when game: row of staff
Juno: Here our best employee counts: cooking, ideas and speed.
  Whoever goes away to learn comes back with more of each.

Row of fame
when game: row of fame
Juno: That is the name of our shop, the one that people say with their mouths full.
Juno: What you find under "Ground" helps, too. Menu, Build: "Detail" tells how much one more would do.

The first player
# {0} the thing he plays with
when game: first player
Somebody: {0}! I only came to look. All right, one go.

Fifty come in
when game: fifty drawn
Tam: Extra! Extra! Fifty people only wanted to walk past! None of them managed!

From play to plate
# {0} the thing he played with
when game: from play to plate, lesson
Juno: {0}! Somebody came in just for that, and now wants to eat.
Juno: So that is how it works. First fun, then hunger.

A thing gets better
when game: better thing, lesson
Juno: Did you see that? It got so much better that it moved up a grade.
  Now more people will want to try it.

The first closing
# {0} how many dishes, {1} the money
when game: first closing, lesson
Juno: It is late, and the season is over. Dishes: {0}. Earned: {1}. Missing: one teaspoon.
Juno: What we build and whom we hire costs something each month, open or not. How much?
  Menu, Information, Shop report.
Juno: Now we tidy up, until the first morning of the summer.
  It brings a market, a flag and a cup to win. I have already dusted the shelf.
Toto: I am not asleep. I am checking the floor.

Points in the pot
when game: first points, lesson
Juno: You can put points into a dish while it is being made.
  They make it even better at what it does best.
Juno: Some sixty points lift that by one on the menu.

More points in the pot
when game: more points, lesson
Juno: The more points, the better the grade. Next time, keep some for the ingredients, too.

The end of the points
when game: points lost
Juno: My book of points is full at 999. Whatever comes on top of that is lost.
Toto: I could write smaller.
Juno: Or we could spend them. On ingredients, on courses, on the dish in the pot.

The first defeat
# {0} the contest, {1} what the judges missed
when game: first loss
Juno: We lost. It happens to the best, and it happened to us, too.
Finn: I once lost a contest against a man who had not come.
Juno: Better ingredients, better dish, better luck. And the higher the level, the more they ask for.
Juno: {1}
  What counts there: Menu, Manage, Contests.

No test kitchen
when game: no kitchen
Juno: New dishes need a test kitchen. Build has one from May of year 1 on.

A test kitchen first
when game: kitchen allowed
Juno: New dishes need a test kitchen. We may build one already: Menu, Build!

Wet paint
when game: kitchen not ready
Juno: Our test kitchen is still being built. It smells of paint and of good ideas.

Not that dish
when game: wrong dish
Juno: They would send that one back. Have another look at what this contest asks for.

The night visitor
when game: night visitor
Ash: Good evening. The stone bird told me that you are awake.
Toto: The statue talks?
Ash: Only at night. And only about fish.
Ash: I can cook, by the way. Very quietly. Whoever hunts for masters will find me.

The shop goes on
when game: game goes on
Picture harbour: Fifteen years of rice, rain and regulars.
Picture sign: The lane went round four million times. Toto counted. Then he got dizzy.
Picture door: And every morning somebody was already coming up the street.
Juno: Nobody makes us close, by the way. The lane still turns and the soup is still warm.
Juno: Stay as long as you like. Or hang up a new sign and begin again.
  Good friends will find you there, too.

The first review
when game: first review, lesson
Juno: Twice a year, in February and in August, the harbour papers compare all the shops.
Juno: They look at the dishes, at the amusements, at the staff and at our name.
  Choose a row to see what helped us most.

The first cup
when game: first win
Juno: Everybody wants to eat where the winners cook.
  There will be more guests until we close for the season!
then wait 600
Tam: Extra! Extra! Local shop wins, weeps, hugs judge!
Toto: Our first cup! May I drink from it?
Juno: It has holes in it, Toto.
Toto: I know that now.

Land for sale
when game: land in view, lesson
Juno: See the fence and the sign? We have a deed for that land. Choose it and it is ours.
Juno: A longer lane has more seats.
  But when people queue beside empty ones, build one more reception.

Three in a row
when game: third loss
Juno: Three in a row. I have hung a tea towel over the trophy shelf. It doesn't have to see this.
Juno: An easier contest would do us good. Or we give the dish's main ingredient some points first.

A contest waits
when game: contest waits
Juno: A contest has been open for four months now. It is getting shy. Menu, Manage, Contests!

Too hard
when game: too hard
Juno: That one is beyond us. I tried it at home once. The smoke is still in the curtains.
Juno: It needs more than our handbooks teach.
  Greta sells new ones, or we try something simpler.

Hired, one
when game: hired 1
Somebody: Thank you! I brought my own knife. And a cake, in case you said no.
Juno: Each cook needs a kitchen station. Menu, Build: one more inside the lane.
  Or touch an old one and choose "Employee".

Hired, two
when game: hired 2
Somebody: Where do I put my coat? And when do we eat?
Juno: Coat on the hook, soup at six. And for each cook a kitchen station: Menu, Build.
  Or touch an old one and choose "Employee".

Hired, three
when game: hired 3
Somebody: You won't regret it. My last boss said that too, but louder.
Juno: Then quietly to work, please. Each at a kitchen station: Menu, Build.
  Or touch an old one and choose "Employee".

Goro is hired
# told by: Goro
when told
Goro: Rice.
Juno: That means: good morning, thank you, and where is my kitchen station?
Toto: I would need twenty words for that. And I would drop two.

Goro leaves
# told by: Goro
when told
Goro: ...
Juno: He nodded. Twice! I have never seen him so moved.

Dismissed, one
when game: dismissed 1
Somebody: I see. Well. The lane will miss me. Lanes have feelings, you know.

Dismissed, two
when game: dismissed 2
Somebody: No hard feelings. May I keep the apron? I have got used to the stain.

Dismissed, three
when game: dismissed 3
Somebody: Then I will see the world. Or my aunt. Whichever is nearer.

Dismissed, four
when game: dismissed 4
Somebody: Goodbye! If you ever need me again, just fry something.

A headline
when told
Tam: Extra! Extra! Hot from the press!
Tam: {0}!

A forecast
when told
Yara: This is Yara with the weather. I have measured everything.
Yara: {0}

A second game
# told by: Old notebook
when told
Juno: There was an old notebook in the drawer. It is about a shop like ours. In your handwriting.
Toto: Then you know all this already?
Juno: We may build all that you had there. Our food remembers a little of what it learned,
  and some guests know the way to their seat.
Juno: All the rest begins anew: the menu, the cooks, the cups, our good name and the till.
Toto: I am new, too!
