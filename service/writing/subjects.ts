// What people talk about with recruiters. Notes, fields, letters and the chat recognise it by the examples in this table:
// `sort-talk.ts` learns from them which words tell one subject from another.
//
// Where something is taken for the wrong subject, add some sentences of its kind to `asked` or `said`, with a blank between
// them. Then see with `node service/writing/measure-notes.ts` whether that helps talks from which no example comes.

/** People with whom recruiters talk. */
export const SIDES = ['candidate', 'client', 'reference'] as const;
/**
 * The union follows from the array above: `as const` keeps the three words as literal types, so
 * this is 'candidate' | 'client' | 'reference'. Without `as const` it would widen to plain
 * `string`, and a misspelt `side` in the table below would compile. A further side is added to
 * `SIDES` alone, and the type follows.
 */
export type Side = (typeof SIDES)[number];

/** Subject that people talk about with recruiters. */
export interface Subject {
  /**
   * Serves as the key of a subject as well as its name: `also` refers to another subject by this
   * text, and `placeOf` compares it exactly, capitals and blanks included. As it is a plain
   * `string`, the compiler doesn't notice when a label is changed here but not where it is
   * referred to, so "Availability" has to be changed in the `also` of "Notice period" and in the
   * call of `placeOf`, too. Labels have to differ from each other, because a search stops at the
   * first match.
   */
  label: string;
  /** Whose talks it belongs to. Without it, everybody speaks of it. */
  side?: Side;
  /** Label of a subject that tells of it, too: who names a notice period says when they can start. */
  also?: string;
  /** Words by which titles, prompts and brackets name it, parted by commas. */
  names: string;
  /** Questions whose answers are about it, as examples: others are understood by their likeness to these. */
  asked: string;
  /** What people say about it, as examples. */
  said: string;
}

/** What nobody writes down. */
export const SMALL_TALK: Subject = {
  label: 'Small talk',
  names: 'small talk',
  asked: `
      Can you hear me? Can you hear me all right? Is the line okay? Is now still a good time? Have you got
      five minutes? Is this a bad moment? How are you? How are you doing today? How was your weekend? How was
      the holiday? How's the weather? Did you find us all right? Would you like some water? Can I get you a
      coffee? Are you still there? Is it okay if I record this? This is being recorded, is that okay with you?
      Hello, is that Anna? Am I speaking to Mister Brown? Does that make sense? Does that sound okay? Sorry,
      could you say that again? Really? Is that right? You know what I mean? Ready? Shall we start? Shall we
      get going? How is the family? Busy day? How did it go? Too early for a beer? Where were we? Did you get
      my message? Did you see the match? Are you all set? Can you be quick? Have you had lunch? What's that
      noise? Is that your cat? Is it still snowing over there? Everything all right? Shall I start? Where
      shall I begin? Can I ask you something? Mind if I take notes? Where do I begin? So that's you, then? You
      found the form? Have you got a pen? School's finished, then? Is the link working? Can you see my screen?
      How's the little one? Is that rain I can hear? Did you have far to come? Shall I close the window? Tea
      or coffee? Can I call you Anna? Is that a real plant? Are we on video or not? You're not in the office
      today? Do you know the story? Isn't that the one by the river? Where did you get that picture? Did you
      see the snow? Is that your dog?`,
  said: `
      Hello, good morning. Hi, nice to meet you. Good afternoon, thanks for making the time. Thank you for
      ringing back so quickly. Thanks for taking my call. Sorry I'm a few minutes late, the last call ran
      over. Sorry for the back and forth. Excuse the noise, they're drilling next door. Hang on, let me close
      the door. Give me a second, I'll go somewhere quieter. I'm in the car, but I can talk. I'm just on my
      lunch break. I've got about twenty minutes before my next meeting. I have to pick up my children in half
      an hour. Yes, speaking. Yes, loud and clear. I can hear you fine. It's been raining since Sunday. The
      sun is out for once. The traffic was terrible this morning. The dog is barking, sorry. I'm a bit tired,
      I was up late. Great. Great, thanks. Okay, perfect. Good to know. Oh wow, that's a lot. Oh,
      congratulations! Ha ha, I can imagine. I hear that a lot at the moment. Yeah, I don't blame you. That
      makes sense. That makes total sense. That's really helpful. That's lovely to hear. That's a lovely
      story. That's very understandable. That's interesting. That's fair enough. Fair play. No problem at all.
      No worries. Don't worry about it. Understood, thank you for being open. Thanks for being honest with me.
      I'm sorry to hear that. You must have stories. I could write a book about it. I'll keep it short. I'll
      get straight to it. I've read your profile, but I'd rather hear it from you. I'll ask you a few
      questions about your work and then tell you about the job. I'm calling about Anna Brown, she gave me
      your name. It's Jo from the agency. Yes, she told me you'd call. Fire away. Go ahead. Go on. You filled
      in our form on Sunday. We're a recruiting firm, we only work with small companies. I'm looking forward
      to it. I'm really excited about this. Sounds good. Sounds great to me. That would be perfect. That would
      be great, thank you. I think that's everything from my side. That's all I need. That tells me
      everything. It was lovely talking to you. Thank you so much for your time. My pleasure. You're welcome.
      You're a star. You're a lifesaver. Good luck with it. Have a nice weekend. Have a good day, bye. Say
      hello to your wife. Give him my best. Take care, bye bye. Speak soon. Cheers, bye. I have to jump,
      sorry. I won't. I will. Will do. Of course. Exactly. Well, that's it. We always have a laugh here.
      Somebody has taken up the trumpet. You get used to it. Like most people. All right mate. Not bad, not
      bad. Can't complain. A bit windy today. Never too early for that. Lovely to see your face. My camera's a
      little dark. Sorry, I was on mute. You're breaking up a bit. Let me put my headphones on. I've just got
      back from lunch. I've got a queue, can you be quick? I've only got until three. That'll do. Two minutes.
      I've just parked. My phone is about to die. The baby's asleep, so I'll whisper. There's somebody at the
      door. Sorry, that was the postman. Nice one. Amen to that. Poor you. Ouch, that hurts. Good for you.
      Good boy. You're on. Splendid. Well done. I can see that. I see what you mean. I bet. Yeah,       you're
      not the first one to say that. That sounds right up my street. That's music to my ears. That's
      important. I'll write that down. Noted, I won't put that in the advert. Let me ask the awkward one. I'd
      like to understand what you do. I'll come to that in a minute. That was my next question. Let me think.
      Good question. Where was I. As I said. It's a long story. We had a good laugh about it. Enjoy the
      sunshine. Enjoy the rest of your day. Go and have your sandwich. Mind how you go. Lovely, thank you,
      bye. Thanks a million. It was a pleasure. Talk to you on Monday. Merry Christmas. I thought we'd start
      with you. So there must be a reason. I'll ask. I'll pass on that. I'll see what I can do. I have to ask
      about money. Then let me ask you about the       money. That's quite a place. It's quite a story. You'll
      notice it when you get there. Hello Magnus. Morning, Susan. Mrs Hall, good afternoon. Hi Peter, it's
      Anna. Doctor Brown, hi, it's Laura from the       agency. Mister Young, I'm all ears. So, Ellen,
      welcome. Ah yes, Tom. Top man. Lucky you. We'd better       hurry. It's been one of those weeks. My
      goodness, a hundred. Goodness me. That must have made somebody       happy. I got a mug for it. He'll
      live. I made soup last night. My daughter plays the trumpet. The cake's       in the oven. Don't get me
      started. I could tell you things. There you go. So be it. That's all there is       to it. That's a fair
      question. I hadn't thought of that. I'd forgotten about that. I read about you in       the paper. Your
      colleague was very kind. I've heard good things about you. I'll let you go now. I won't       keep you.
      Right, that's my bus. I'm fine. Hmm. I've been up since five. The link didn't work at first. The cat is
      on the keyboard. My sister lives in Canada. My brother has the same car. There was this one
      Saturday when the freezer broke. So I drove to my cousin's place and borrowed his van. The van cost nine
      thousand to paint. We had two hundred people at the open day and one toilet. I once got a bill for six
      hundred pounds for a lamp. Last year the roof leaked and we put out buckets. He said it would take two
      days and it took five weeks. We went to Spain for three weeks and it rained for two of them. The whole
      street was without power for nine hours. Then the printer ate the only copy. I walked home that night,
      it took me two hours. Somebody had parked in front of the gate. My father had a shop like that, he
      worked until he was eighty. I bought it for fifty pounds and sold it for three hundred. The lift got
      stuck with six people in it. We ordered ten pizzas and they sent us a hundred. It was the year of the
      big flood, the water stood a metre high. He'd lost his ticket, so we waited for an hour. That's how I
      met my husband. We've been married for twelve years now. He was as white as a sheet. And in the end it
      was in the first box. I still have the photograph somewhere. You should have seen his face. I'm Tom, I
      look after finance roles here. I'm Ellen, and I do the kitchens and hotels. I've been doing this for
      nine years. We place about forty people a year. I always ask that. I'm writing this down. Give me a
      second to write that down. Milk, no sugar. You're very kind. I was just about to leave. I'm at the
      station, it's a bit loud. My battery's low. It's my lunch break, so I'm eating. I've heard a lot about
      you. You come highly recommended. I'm listening. Carry on. Right you are. Say no more. I'll come to the
      point. That's a lot to take in. I'd have done the same. That's more than I earn. I shouldn't have said
      that. Between you and me. Don't tell him I said so. We're nearly there. Just a few more questions. One
      last thing. I've written that down. That's a lovely place, I know it. My aunt used to live there. The
      bus was late again. It's freezing in here. They're digging up the road. Sorry, I dropped the phone.
      Where did I put my glasses. She sends me a card every year. He's fine now, thank God. We still laugh
      about it. I'd better go, they're calling me. That's the doorbell. Same to you. All the best. Till then.
      You've made my day. Thanks ever so much. My name's Tom, I've been recruiting for twelve years. I do the
      theatres and the museums. It's pitch dark here already. The boiler's broken, I'm sitting here in my
      coat. My dog's just come in. I've got a cold, sorry. My wife always says that. My brother in law's got
      one of those. That reminds me of my aunt. He plays the drums, God help us. We ordered four thousand
      chairs by mistake once. The cow stood in the middle of the road for two hours. The pipe burst on
      Christmas Eve, of all days. We were nine at the table and there was soup for four. He fell off the stage
      and broke two ribs. They delivered the piano to the wrong house. The bus broke down and we walked the
      last six miles. It cost us eight hundred, for a door that didn't fit. The whole village came out to
      look. I laughed so much that I cried. That was a Tuesday, I remember it well. In those days you could
      still smoke in there. And the bride was an hour late. My mother kept the newspaper. I could go on for
      hours. Well, it's been a long road. That's a long time. That's quite a number. I didn't know that. You
      don't say. Fair question. I'll tell you in a minute. Good, then let's go on. That brings me to my next
      point. I've got that in front of me. That's what I wanted to hear. Lovely to talk to you. You've been
      very helpful. Have a safe trip home.`,
};

/** All subjects that notes are made of, in the order in which a summary names them. */
export const SUBJECTS: Subject[] = [
  {
    label: 'Position',
    side: 'client',
    names: `
      why they are hiring, person will do, people will do, the search, the need, context, day to day,
      position, open position, vacancy, role, job, tasks, duties, responsibilities, what they will do, why it
      is open, why the position exists, team, job title, reason for hiring, why they need somebody, why they
      need someone, why they need, the gap, the ask, the role in short, their situation, background to the
      search, background of the search, reason for the search, reason for the vacancy, day job, what the
      client does, the company, the firm, what the person does, what they want done`,
    asked: `
      Why is the position open? Why is this role open? Why are you hiring now? What happened that you need
      somebody? What's behind it? What brought this on? So you're after a new manager? You said you're short
      of a driver? Who are we looking for this time? Which role is it? Is it a new role or a replacement? Who
      did the job before? What became of the last one? How long has it been open? What will they do all day?
      What would she be doing? What would he be running? What does the job come down to? What does the person
      do that the others don't? What will they spend their days on? What would the first weeks look like? What
      has to be true three months after this person starts? What should they have done by the end of the first
      year? Who would they work with? Who will they report to? Who's the boss? Who will be looking after them?
      How big is the team? How many people work there? Would they lead anybody? What does your company do?
      What is the biggest challenge in the job? Why should somebody want this job? What's good about working
      for you? Is it the first one in the house? What is the story behind this vacancy? How come there's a
      gap? Who is leaving you? Is somebody going? Are you replacing somebody? Is this because of the new
      contract? What's driving the hire? So you need an extra pair of hands? What's the job about? What would
      a good first year look like? What lands on their desk? What are the main tasks? What's a typical day for
      them? What will be the first thing they have to fix? What would you want them to sort out first? What
      keeps you awake at night? Who sits next to them? Who are the colleagues? Do they get a team? Do they
      manage people? How many would they be in charge of? How is the department set up? Where does the role
      sit in the company? What is the title? What do you make there? How many customers do you have? How much
      do you produce? What's special about your company? How would you sell the job to a candidate? What
      happened to the last person? How long have you been looking? Have you tried to fill it yourselves? What
      have you tried so far? What do you need them for? Why can't the team do it themselves? Is it a
      replacement? What's gone wrong? What would they take off your hands? When did the last one leave? Is
      there a story to it? What's it about? What's the trouble? So somebody's missing? What would land on
      their desk? What would you hand over to them? Why can't you do it yourself any more? What's keeping you
      from doing that yourself? Who's doing it in the meantime? How did you manage until now? What would be
      different with somebody in that chair? What will you ask them to do first? What would they find on their
      first day? Who'd be sitting next to them? And who gives the orders? Is that one job or two? What do I
      call it in the advert? What do you sell? How many are you? What's nice about it? Who left? How long has
      that chair been empty? What's gone wrong since then? What would you like to stop doing? What's on the
      pile? Which of those things is the most important? How did it come to that?`,
    said: `
      We need a new practice manager. We need two more drivers. We're looking for a senior accountant. I'm
      short of a machinist. A senior carer for the night shift. A paralegal for the property team. Joan is
      retiring in June after nineteen years. Our bookkeeper is going on maternity leave. She's had her baby
      and she isn't coming back. He handed in his notice last week. I lost my best guy to a competitor. The
      last one left after three months. We've won a big contract. We've taken on a new customer, and that's
      three hundred orders a month. We raised four million in May and now we have to deliver. We're opening a
      second site in the spring. We're growing, so it's a new position. Nobody here has ever done that. Nobody
      does it at the moment, so I do it myself. So far the developers have done it on the side. My people are
      doing the forms themselves, which is madness. We're six weeks behind. The second shift is running with
      two people instead of four. It's the first designer in the house. Running the front desk, the rota and
      the accounts. Getting the data in, cleaning it, and making sure the invoices are right. Looking after
      our biggest customers, and winning new ones. She gives out the medicines, writes the plans and talks to
      the families. They would run two machines, set them up and check the parts. They'd start by sitting next
      to the users and watching. They'd look after twelve shops in the north. They'd sit with the finance
      team, that's three people. They'd report to me. They would lead a team of six. Eleven staff altogether.
      We make parts for the car industry. We're a family business with forty people. In the first three months
      they have to get the stock right. It's a mess, and somebody has to sort it out. A new head chef, because
      ours is going back to France. We need a second bookkeeper. It's a maintenance technician for the night
      shift. An office manager, more or less. Our finance manager is moving abroad. She got promoted, so her
      desk is empty. He's been off sick since January and it doesn't look like he's returning. Two people left
      at the same time. My assistant is drowning in work. I've been doing it myself at weekends. We've just
      signed with a supermarket, and that doubles our volume. We've bought another company and need to bring
      the two together. The regulator gave us a list of things to fix within a year. The auditors weren't
      happy. We open the new branch in September. Orders are up forty percent. We make twelve thousand bottles
      a week. We run eight nurseries in the south west. We've got about two hundred patients a day. They'd be
      in charge of the warehouse, the vans and the drivers. They'd train the branches twice a year. They will
      answer the phones, book the appointments and keep the files in order. They'd take over forty accounts
      from me. They'd build the whole thing up from scratch. They'd plan the shifts and order the material.
      Customer checks, mostly, and a lot of files that are out of date. Mostly planning, some purchasing. It's
      half selling and half looking after the ones we have. There's a team of four, and they'd lead it. They'd
      work hand in hand with our engineers. They'd answer to the operations director. It's been open since
      February. We advertised it ourselves and got three useless letters. The first job is to get the reports
      out on time. By the end of the year I want to see fewer complaints. It's a quiet office, people stay for
      a long time. You get to build something here. They'd be number two after me. He's off to a competitor at
      the end of the month. She's going part time, so half of her work is left over. Our baker broke his
      wrist. The council wants us to have a second person on the desk. I've got two chefs and I need three.
      We're moving to a bigger hall in May, and I can't run both. Complaints went up, and nobody has time to
      answer them. The lady who did the wages for twenty years is going in spring. It's the reception, the
      post and the meeting rooms. They'd open up in the morning, do the till and lock up at night. They'd see
      about fifteen customers a day. They'd be the face of the shop. Six vans and nine drivers, and somebody
      has to plan them. We've had three people in that job in two years. It's me and my brother, and eleven in
      the workshop. My right hand is moving to Ireland. He's had enough, he's going to drive a taxi. We've got
      more work than hands. Since the fire we've been in two buildings, and somebody has to run the other one.
      It was two people's work and now it's one person's. The parents' association wants it, and they pay for
      it. Nobody's been in the chair since June. They'd take over the wages, the holidays and the sick notes.
      They'd answer the door, the phone and the letters. They'd have the keys, and a say in who works when.
      They'd be on the road four days a week, visiting the farms. They'd work to Martin, he has the workshop.
      A number two in the kitchen. Another pair of hands on the till. A second driver for the school run. I
      want somebody who takes the shop off my shoulders. Our organist has died, and Christmas is coming. We've
      got three hundred children on the waiting list and a room standing empty. The bank wants proper figures
      every month, and I can't do that any more. My brother did it, and we don't speak now. I've had a temp
      for six months, and that's expensive. We've bought a second lorry, so we need a second driver. There's a
      new law, and somebody has to read all of it. Somebody has to be there when I'm not. A cook for the
      lunches, ninety children. A receptionist for the mornings, and a second one for the afternoons. An
      engineer who goes out to the customers and puts things right. Two people for the warehouse and one who
      tells them what to do. We do windows and doors, and since the storm the phone doesn't stop. We look
      after forty houses for people who are abroad. It's a nursery with six groups. They'd plan the menus, buy
      the food and cook it. They'd go through the files that nobody has touched for years. They'd train the
      volunteers. They'd take the bookings and keep the guests happy. They'd keep the machines running and
      order the parts. They'd be alone in the evenings. There's a lot of driving, about thirty thousand miles
      a year. They'd have a say in what we buy. They take over a team that's been without a boss since spring.
      In a year I want to be able to go on holiday. If the complaints are down by Christmas, I'm happy. Tell
      me about the place. The old one's gone to the competition, with half of our customers. We got the
      licence, and now we have to build the thing. The lady who cooked for us is seventy four. My husband did
      the books, and now he's ill. We've been without since Easter, and it shows. It's a post that the council
      pays for, for three years. The shop's doing so well that I can't leave it any more. I need a second me.
      Somebody for the evenings, when I'm with my family. A bookkeeper for two days and a receptionist for
      three. They'd see to the guests from the door to the table. They check what comes in and what goes out.
      They'd be in charge of the youth teams. They'd have twelve people and an old computer. They'd begin with
      the stock, it hasn't been counted since 2021. Ninety beds, and we're always full. It's been a hospital,
      a school and now it's us. We're four partners, and none of us can add up.`,
  },
  {
    label: 'Requirements',
    side: 'client',
    names: `
      hard facts, what they need, would fit, requirements, must-haves, must haves, musts, extras, nice to
      have, nice to haves, qualifications, criteria, must bring, who fits, ideal candidate, what we look for,
      wish list, deal breakers, the person, skills needed, what they are after, what they want, who they want,
      who we are looking for, who they are looking for, looking for, right person, good fit, ideal person,
      what they cannot live without, cannot do without, can not do without, love on top, what to look for,
      checklist, hard criteria, soft skills, must, need to have`,
    asked: `
      What must they bring? What does somebody need so that you'd look at them? What do they have to know?
      What can't you do without? What's the bare minimum? Which skills are a must? What is nice to have? What
      would be a bonus? What'd make your day? What would make you smile? Anything you'd be happy to see on
      top? Any extras you'd pay more for? What would tip the balance? What's the icing on the cake? What do I
      need to check before I send anybody? What do I look for? What kind of person are you looking for? What
      sort of person fits in? Paint me a picture of the person. Describe your ideal candidate. Who does well
      in your team? Who does this job well today, and what makes them good at it? How much experience do they
      need? How senior? Do they need a degree? Law degree? Do they need a licence? Which languages do they
      need? Would you take somebody from another industry? Would you take somebody straight from college?
      Could it be somebody who hasn't done it before? Is there anything that would put you off? What would
      rule somebody out? Who would you send straight home again? Any no gos? What went wrong with the last
      person? Where are you flexible? What's the profile? What does the person need to be able to do? What
      should be on their CV? What would you want to see on paper? What must be there from day one? What can
      they learn on the job? Who could fill that role? Who could fill those shoes? Do they need to know the
      software already? Do you want a diploma? Do they need a certificate? Is German a must? German? Does it
      have to be somebody local? Do they have to have led people before? Would a junior do? Would somebody
      without experience have a chance? What would make somebody stand out? What would make you say yes
      straight away? What would be the cherry on the cake? Would you like them to do that as well? Is there a
      kind of person that doesn't work? What wouldn't work? What can't you stand? What is a deal breaker for
      you? What would make you put a CV away? What about character? What sort of personality? What matters
      most? If you could only have one thing, what would it be? Who was the best person you ever had in that
      job? Anything else on the wish list? Is there anything you'd compromise on? What have they got to have
      done? What do you insist on? Could they come from a different trade? Would that be a problem? And on the
      softer side? What would be lovely to have? What would be an absolute no? What can I not send you? Do
      they need to know about that? What do they need to have in their pocket? Does the age matter? What would
      you never forgive? What do you look at first? Which of those is really necessary? Could you live without
      that? What if somebody hasn't got that? Does it have to be that trade? How green may they be? What would
      they need to show you? And as a person? What did you like about the last one? What would you not want to
      see again? Anything that would be a pleasant surprise? What's on your list? And how strict are you about
      that? Who need not apply? What would make you take somebody on the spot? Would you take somebody who's
      changing trades? How old is too old?`,
    said: `
      They have to have run a shop before, I can't teach that. They need to be able to read a balance sheet.
      They must have done it in production. They must have a licence. They'll need a year or two in the trade.
      They've got to talk to customers themselves. They gotta read a drawing without calling me. They need to
      hold their own with the directors. You have to be able to lift twenty kilos. Five years on the job. At
      least three years of experience. I'd say five years, but if someone's brilliant after three, send them.
      Level three in health and social care. A clean driving licence. Python and good SQL. Careful, above all.
      Somebody who isn't afraid of the phone. Someone who gets on with people. Somebody who can program would
      be great. Excel, obviously. A portfolio with real work in it. If they knew our software, that would
      help. Some Spanish would be nice. If they come from the industry, even better, but it's not a condition.
      Or if they can write a little code. Experience with hospitals would be a plus. Anything medical. I don't
      care about degrees. A degree isn't necessary. I'd rather have somebody who has dealt with customers. I
      can teach them the rest. And I want to see that they stay, not six jobs in two years. I need them to
      stay for a few years. Somebody who hides in the office. Anybody who wants to be a manager in six months.
      People who don't show up on Mondays, I'm done with that. I don't want anybody who talks down to the
      staff. The team needs to see them. It has to be someone who's run their own team. It's essential that
      they can write. They absolutely need a forklift licence. They have to be good with numbers. They should
      know their way around a kitchen. They should have sold to big companies. You can't do this job without a
      head for heights. I need someone who can start a conversation with anybody. I need somebody who explains
      things. I want somebody with their feet on the ground. We want people who take care of their tools.
      Someone hands on, not someone who only writes slides. A feeling for hygiene is vital. A bank or an
      insurer, anything regulated. Three years or more in a similar place. Ten years in the trade, or a very
      quick learner. A state registration, otherwise I'm not allowed to employ them. Good written English.
      Punctuality, because the bus doesn't wait. Patience, more than anything. Useful, but we can live without
      it. That wouldn't hurt. It's nice, but not necessary. If they've got a bit of French, great. If they're
      happy to do a Saturday now and then, I'd be delighted. If they have worked with Oracle, they'd be up and
      running faster. A lorry licence would be the icing on the cake. Knowing the local farmers would help a
      lot. A first aid certificate is a plus. We'd train them on our system. That can be learned in a month.
      My best man never finished school. I don't mind where they come from. Somebody who needs to be told
      everything. Know it alls, we've had two of those. No cowboys. Not somebody who's only after the title.
      They mustn't be afraid of getting dirty. They need to fit in with the team. They've got to have done
      payroll before. They've got to be on time, that's all I ask. I can't use somebody who needs a manual for
      everything. I can't have anybody who's rude to the guests. If they know our till, lovely. If they've got
      a van of their own, so much the better. A food hygiene certificate, that's the law. A head for figures.
      Strong hands and a strong stomach. Spelling, I go mad when there are mistakes in a letter. They ought to
      have worked with the elderly. Somebody who picks up the phone before it rings twice. They must be free
      on Saturdays. A bit of Turkish would open doors for us. Whether they've got a diploma is all the same to
      me. Nobody who has just come out of school. No job hoppers. They must know the till. They must have
      their own tools. Two years on a big site, not less. Whoever does it has to be able to say no to a
      customer. I need to see a certificate that isn't older than three years. An eye for colour. They need a
      clean record, we work with children. An absolute no is somebody who smokes in the van. Anybody who turns
      up late for the first meeting, I don't even sit down. Nothing against students, but not for this. If
      they can cook as well, I'll marry them. If they happened to know our accounts program, we'd save a
      month. They don't have to have done exactly this. The paper doesn't interest me, I want to see them
      work. English that you can understand on a bad phone line. They'd have to play the organ and get on with
      the vicar. They need to have cooked for more than fifty. A nursery nurse, with the diploma. I want five
      years behind the wheel and no drink. They have to read a law without falling asleep. Somebody who's
      managed volunteers, that's different from staff. Patient with old people, and quick with a mop. If they
      can fix a tap, so much the better. If they know the area, that saves a lot of petrol. Arabic would help
      us with half of our families. A bit of computer, e-mails and so on. They should be able to carry a
      fridge. I'm not looking for a genius, I'm looking for somebody who comes. It can be somebody who's
      coming back after the children. It doesn't matter to me where they learned it. I'd take a beginner with
      the right hands. They mustn't be frightened of dogs. Nobody who needs the weekend off. Not one of those
      who know everything better. Somebody who's on the phone all the time, that's the end. References from
      the last two places, or I won't see them. A medical certificate, and the hygiene training. They need to
      have a car and be happy to use it. It helps if they've got a thick skin. Humour, otherwise they won't
      last a week. They've got to be able to add up. If somebody can't say good morning, I don't need them.
      They need to have seen a kitchen from the inside. Four years, and not all in the same place. It has to
      be a joiner, the law says so. They should know what an invoice looks like. A steady hand and good eyes.
      They have to be on call one week in five. A bit of Turkish, a bit of Polish, any of that helps. If they
      know how to handle a chainsaw, we're in business. They don't need to know the program, it's easy.
      Younger or older, I don't care. I've had bad luck with people from agencies. I can't have somebody who's
      afraid of heights. An absolute no for me is perfume. People who tell me how they did it at the last
      place.`,
  },
  {
    label: 'Experience',
    side: 'candidate',
    names: `story, tech stack, leadership, lead people, abilities, knowledge, numbers they reached, hands on, licences, tickets, wards, patients, experience, background, career, work history, track record, current       role, current job, current work, skills, tools, systems, programs, achievements, achieved, cv, what they       can do, worked on, jobs so far, companies, employers, education, training, registrations, certificates, courses, languages, what they do, leading people, methods, work like today, people they led, people they       looked after, people managed, their work, their day, day job, what they have done, have done, projects, what they are proud of, proud of, previous jobs, last jobs, past jobs, expertise, strong points, what       they bring, profession, trade, know how, results, specialities, clinical background, teaching experience, role, job, tasks, duties, responsibilities, day to day, what they do today, team, job title, company, position, what the person does, work`,
    asked: `
      What do you do today? What are you working on at the moment? What are you doing these days? Where are
      you now? Who are you driving for? Who do you work for? Tell me a bit about yourself. Tell me about your
      job. Tell me where you are now. Walk me through your career. Could you run me through your last few
      years? I'd love to hear your story. So, your story. Maybe we start with what you're doing now. What does
      a normal day look like? What does your work look like? What are you responsible for? What sort of
      patients do you look after? What kind of customers do you have? What's in the back of the lorry? What do
      you sell? How long have you been there? How long have you done that? How long have you been qualified?
      How many people do you lead? How big is your team? How many are you in there? How many of you are there?
      Do you manage anybody? Does anybody report to you? Have you had people under you? Do you have a group?
      Is it only you on that? Do you train people? Which tools do you use? What do you use to run it all?
      Which programs do you know? Which systems have you worked with? Which machines can you run? What does
      your tech stack look like? How good is your Excel? Which languages do you speak? Did you build that from
      scratch? What are you most proud of? What are you most pleased with there? Which one are you happiest
      with? Is there anything you look back on and think, I did that? What was your biggest success? What's
      your thing? What are you good at? What did you do before that? And before the hotel? You were at a bank
      before? Where did you learn it? Where did you train? What did you study? How did you get into this? Do
      you have a driving licence? Do you have your certificate? Any extra courses since then? Is your
      registration up to date? Is that still valid? Are you a chartered engineer? Any points on your licence?
      Any accidents? Have you ever worked with children? Have you done night shifts? Do you publish? What
      happened there, between the two jobs? What is your remit at the moment? What's your role there? What
      takes up most of your week? What do you spend your time on? Give me the short version of your CV. Take
      me through where you've been. What have you been up to since then? How did you end up there? What's your
      background? Where did it all begin? And prior to that? What came after that? Who were you with before?
      By yourself or with a crew? Do you work alone? Is there anybody under you? Do you have people reporting
      in to you? How many in the team? What's the largest job you've done? What was the hardest project? What
      has been the highlight? What are you known for? What's your strong suit? What do people come to you for?
      Which part of it are you best at? Which platform are you on? Which software do you work with? What do
      you do that with? What kit do you have there? What equipment are you used to? Are you comfortable with
      spreadsheets? Have you worked with that system? Do you know how to weld? What papers have you got? Which
      tickets do you hold? Have you got your card? Are you registered? Did you go to college? What's your
      degree in? Your thesis was on chemistry, is that right? Have you dealt with customers directly? Have you
      had a budget of your own? How much did you sell last year? What were your numbers like? Did you hit your
      target? How many children are in your class? How large is the hospital? What size of projects?
      Batteries, do you touch those? Can you drive a van? And what's your part in it? Who's with you on that?
      How busy is it? What do you do all day there? What did you do at that place? What were you before? What
      changed since you took over? And what do you do for them? What are you in charge of? What's your title?
      And who's under you? When did you start there? What's your speciality? What were the numbers before?
      Have you passed your exams? Which program is that in? How many did you sell? What do people ring you
      for? And your patch? What sort of house is that? How did that career come about? What did you learn
      originally? Is that your own work? Which year was that? What did you have to do there? Could you do that
      alone? What's the difference between you and your boss? Are you the only one who can do that? So who
      decides that, you? What do you put on your business card? What have you got in your toolbox? How do you
      keep track of all that? What's that in English? What's the biggest you've done? Which result would you
      tell your grandchildren about? Did it work? And what did that bring? How much was that in money? Do you
      have papers for that? Is there a licence for that? What's your mother tongue? And languages? You've
      moved around a bit, haven't you? Why the gap in 2019? What have you been doing since you left school? So
      you're with the council, are you? You're the boss there, right? What's your bit of it? How many people
      eat there? How many beds have you got? How many of those can you do in a day? What do you do when the
      phone doesn't ring? What would go wrong if you weren't there? What do the others leave to you? What's it
      called, the program? Which one do you have, the small certificate or the big one? Is that a proper exam?
      When did you pass? How did you end up in that trade? Was that your first job? Where were you in between?
      What was better afterwards? Can you put a number on that? What's on the wall in your office? Whom do you
      tell what to do?`,
    said: `
      I'm a shift lead at a food company. I'm at a payments company called Larkspur. I'm a senior account
      executive, we sell software to hospitals. I'm the financial controller at a packaging firm. I'm a nurse
      in intensive care, a sixteen bed unit. I work in a warehouse by the motorway. I've been there six years,
      I started on the forklift and worked my way up. I've been in the lab there since then, we make paint. I
      design pumps for ships. I write the service that handles the payments, about two million a day. I drive
      for a haulage company, mostly nights. I look after twenty two people on a shift. I lead a team of four.
      I manage three people and a budget of a million. I mentor two juniors. There's a technician and a
      student I look after. There are seven of us in the team. Five with me. One apprentice and a baker. Two
      commis and an apprentice. We're three people. We're on SAP, and I do the rotas in Excel. I do the whole
      thing in one program, from the sketch to the test. It's all in Java, with a database behind it.
      Salesforce, the usual. Word and Excel, and I type quite fast. Mostly measuring and mixing. We do
      breakfast, lunch and banquets up to three hundred. Ninety rooms, and at night you do everything.
      Turnover's about sixty million. It's a shop with twelve people. I closed one point nine million last
      year on a quota of one point six. I cut the delay from a minute to four seconds. Errors were at three
      percent when I took over, and now we're under one. Month end used to take fifteen days, it's five now.
      It weighs eleven kilos, and the old one was nineteen. They've ordered four hundred since. I moved us
      from one system to another. I rewrote it last year with two others. I set up the new branch from
      nothing. I took second place at the national show last year. I won the sales prize twice. Before that I
      was at a bank for three years. Before, I did eight years on tankers. I worked in a travel agency, that's
      where I learned German. I qualified in twenty fifteen and then did three years of audit. I finished my
      degree in twenty nineteen. I did my apprenticeship with my uncle. I learned it in Turin, and then four
      years at a big hotel. I did a certificate in critical care, and I'm half way through a course. I renewed
      it in January. It runs until next September. Three, from a camera, they come off in May. Not in twenty
      years. Polish, German, and a little Russian. I speak fluent Spanish. Four papers and one patent. Nine
      years in March. The last five on the unit. Seven years, come the summer. I'm the lead fitter, so it's
      me, an electrician and a lad who's learning. I'm the people partner for the technology side, that's four
      hundred staff in three countries. I'm an estate agent, mostly flats. I'm a joiner by trade. I'm
      responsible for purchasing, about eight million a year. I teach maths and physics to the older ones. I
      run the kitchen in a hotel with eighty beds. I plan the tours for thirty lorries. I'm in charge of the
      night desk. I do the payroll for six hundred people. I handle complaints and returns. I cut hair, and I
      train the apprentices. I've got two advisers reporting in to me. I have a team of nine, half of them
      abroad. It's me and an assistant. There are four of us, I'm the oldest. Domestic work and a few farms,
      about three hundred roofs so far. About thirty patients a day. A dairy farm, four hundred panels, that
      took us three weeks. A school for six hundred pupils, I was on it from the first drawing. I graduated in
      twenty seventeen, then a year of farm work. I studied law in Leiden, but never finished. I did a
      business degree in the evenings. I trained as a carpenter and then went into sales. Retail, I was at a
      shoe chain for five years. I've got my gold card and I can sign off the electrics myself. I hold the
      advanced certificate since last year. I'm a qualified first aider. I've been registered since two
      thousand and nine. I brought the waiting time down from six weeks to two. I doubled the number of
      members in a year. I saved them two hundred thousand on freight. I built a training programme, a hundred
      managers have been through it. I opened three branches in two years. I've taken ninety people through a
      reorganisation. I trained the others on the new machine. We've got digital X ray and an ultrasound. We
      use Workday, and before that it was a home made thing. AutoCAD, and a bit of Revit. Photoshop and
      Illustrator every day. Python, mostly, and some R. Shopify for the shop and Xero for the books. Surgery,
      I do all the operations there. Roses and hedges, that's what people call me for. Negotiating, I got us
      better prices with every supplier. Since then I've worked for a small practice. Since January I've also
      looked after the Irish market. I've fitted thirty or so. I've driven everything from vans to buses. I've
      done it since I was sixteen. The biggest had forty people on site. I hit a hundred and ten percent of my
      target. I'm with a paint company, on the line, been there five years. I'm with the council, in the
      planning office. I'm on the tills, and two days a week I do the ordering. I'm the one who opens up in
      the morning. There's six of us and I do the planning. There's me and two lads. We were at forty
      complaints a month, now it's three. It used to take us a week, now it's two days. We had one customer in
      Spain when I came, now there are thirty. Nobody has been hurt on my site in four years. I keep the
      machines going. I look after the accounts of the bigger customers. I do the nails, the hair and the make
      up. I was in the army for six years, as a mechanic. I was with a builder first, then ten years self
      employed. I went to sea after school. I did my training at a hospital in Kent. I've got a first aid
      ticket and a crane licence. I've just passed my second exam, the third one is in June. I can do it in my
      sleep, from the order to the invoice. Mostly weddings, up to two hundred guests. Kitchens and bathrooms,
      start to finish. The till system, the stock list, and the shop's page on the internet. Waste was at
      twelve, now it's five. Sick days went from nine a head to four. When I came we had eighty members, now
      we've got three hundred. We used to lose one order in ten, now it's one in fifty. I passed the exam in
      2018. Passed my second part last autumn, first time. We work with Sage. It's all on a program called
      Orbit. I do the drawings by hand and then in the computer. I'm deputy to the head of the nursery. I'm
      second in the kitchen, under the chef. I'm a key holder, so I lock up three nights a week. I run the
      counter with four girls. I've got eleven drivers and a dispatcher. Nobody, I work on my own. Twelve of
      them, and two trainees. I do the estimates, the ordering and the bills. I repair the big ones, up to
      forty tonnes. I speak Polish at home and French from school. My welding ticket is good until 2027. I was
      on the boats before, as a cook. I've been in that trade all my life, my father had the shop. I came as a
      temp in 2011 and stayed. I started as a Saturday girl. I've done ten years of nights. I write the
      articles and choose the pictures. I see about twenty families a month. I look after a ward with twenty
      eight beds. I'm a librarian, I run the children's floor and three school groups a week. I've bound about
      two thousand books in my time. I do the flowers for two hotels and every wedding in the valley. I've got
      my own van and my own round, sixty gardens. I'm a plumber by trade, but for the last five years it's
      been heat pumps. I fly the small ones, forty seats, mostly to the islands. Four thousand hours, and
      never a scratch. I translate contracts from Spanish and Portuguese. I take the pictures, so X rays and
      scans, about fifty people a day. I measure land for the railway. I wrote for the local paper for nine
      years, courts and council. I'm on the counter at the bank, and I do the mortgages on Fridays. I groom
      dogs, and I've got two girls who bathe them. I drew the new swimming pool, from the first sketch to the
      last tile. I operate a press that makes bumpers, six hundred a shift. I've driven cranes since I was
      twenty one, the tall ones. I organise conferences, the biggest had three thousand guests. I answer the
      phone when people's computers don't work. I look after the network of two schools and a town hall. I
      test the software before it goes out, about four releases a month. I decide what gets built next, for an
      app that nurses use. I'm in a law firm, I do divorces and wills. I've been the chairman's assistant for
      eleven years, travel, diary, everything. I buy the steel, that's thirty million a year. I'm on the
      phones, a hundred and ten calls a day. I clean offices at night with a team of eight. I ran the
      restaurant, seventy covers and fifteen staff. I'm a butcher, I can do half a cow in two hours. I milk
      two hundred cows, morning and evening. I assist in operations, and I do the dogs' teeth. I've got my own
      patients now, about twelve a day. I work with families where there's been violence. I've got the two
      year olds, fourteen of them, and a trainee. I teach people to drive, eighty percent pass first time. I
      do gearboxes, nobody else in the garage wants them. I've painted ships, bridges and one church. I weld
      pipes, and I've got the papers for high pressure. I was a sergeant, I had thirty men. I've been cabin
      crew for six years, the last one in charge. I clear the goods through customs. I calculate the risk for
      a life insurer. I design the packaging, the last one saved them a quarter of the plastic. I sell
      kitchens, my average is eleven thousand. I was top of the region two years running. Our shop had the
      lowest losses of all forty. I cut the queue from forty minutes to ten. We opened on time and under
      budget, which hadn't happened there before. I got the certificate for the whole site, first try. We grew
      from three people to twenty while I was there. I set up the apprenticeship scheme, eleven of them have
      finished. I use AutoCAD and Revit, and I've started with Blender. Photoshop, InDesign and a lot of
      coffee. Excel, mostly, with a few macros I wrote myself. Shopify and a bit of HTML. The usual Microsoft
      things, and a booking system called Resi. Docker, Kubernetes, and we're moving to the cloud. I did my
      bachelor's in Lyon and my master's at home. I left school at sixteen and learned on the job. I've got a
      master craftsman's certificate. I took the evening course, it was three years. I hold a licence for
      trucks and buses. I'm qualified to sign off other people's work. French is my mother tongue, and my
      English you can hear. I understand German, but I wouldn't write a letter in it. After school I went to
      my uncle's workshop. Then there was a gap, I looked after my mother for a year. Before the bank I sold
      shoes. That was my first job, I stayed for seven years. Two seasons on a cruise ship, as a pastry cook.
      There's me, a boss who's never there, and four drivers. I've got a deputy and twelve people on the
      floor. No, I'm on my own, but I show the new ones round. I've hired six people and only one of them has
      left. I report straight to the owner. My area is everything north of the river. About a hundred and
      fifty customers, and I know all of their birthdays. We turn over eight million with eleven people. It's
      a ward for children with cancer. It's a small theatre, so I do the lights and the sound. My speciality
      is old roofs, slate and lead. I'm the one they call when nobody else can find the fault. I passed the
      bar in Ohio. I did my journeyman's piece in copper. I've been through the whole house, from the cellar
      to the roof. It took us ten days to close the month, today it takes three. Out of a hundred parts eight
      were bad, and now it's one. The waiting list was a year long, and now it's four months. We went from two
      stars to four in the guide. I brought in six new customers last year, two of them are big. I've got the
      yellow certificate, and the green one's nearly done. My first aid's up to date, I did it in March. We
      use a thing called Planday for the shifts. Everything goes through Jira. I can do SAP, but I can't say I
      enjoy it. I write the letters, I keep the diary and I keep people away from him. I sit between the
      developers and the customers. I make sure that the right box gets on the right lorry. I go out, I look
      at the damage, and I say what it costs. I prepare the meals for people who can't have salt. I do the
      morning programme, from six to nine. I read the meters, in the east of the city. I repair violins. I'm
      the one with the keys to the medicine cupboard. I'm second in command on the site. I keep bees for a
      hotel, and the rest of the time I'm the gardener. I took over from my boss when he fell ill, and that
      was two years. I had a stall on the market for a while. I was in insurance, but we don't talk about
      that. I've always been with children, first mine and then other people's. After the army I did furniture
      removals. I started in the post room, like in the films. I spent three years in Canada with the same
      firm. Since the summer I've also had the second branch. Eleven in the day shift and five at night. A
      secretary, but I share her. I've had up to forty people in the summer. I trained every one of them.
      There are three of us for the whole county. The budget's mine, it's two hundred thousand. About nine
      hundred parcels a day. Old people, mostly, and their dogs. Hospitals and schools, hardly any private
      houses. We've got nineteen classrooms and a swimming pool. I like the difficult customers, so they send
      them to me. I'm good at calming people down. I can sell, if I believe in it.`,
  },
  {
    label: 'Motivation',
    side: 'candidate',
    names: `want out, why they go, why they want to go, say yes, keep them somewhere, interests, what they want, motivation, reasons, reason for, reasons for leaving, why now, why a change, why they want, why they       leave, looking, drives them, drives, wishes, next role, next job, next position, goals, ambitions, priorities, what matters, keep them, push, pull, pushes, interests them, what they are after, what they       like, what they are looking for, why they left, reasons to move, push factors, pull factors, what makes       them tick, why they would move, why they would leave, why would they come, plans, hopes, dreams, next       move, what matters to them, what would convince them, their why, how to win them, ambition, what they       need from a job, deal maker, wish list, deal breakers, criteria, change, changing, next, conditions for a change`,
    asked: `
      Why are you looking? Why would you want to leave? Can I ask why you're leaving? Why did you leave? Why
      are we talking, then? Why pick up my call? So what's made you pick up the phone to us? What's going on
      that you'd consider something else? So how come you're thinking about a change? You wrote that you'd be
      ready for something different. What's wrong with where you are? It sounds like a dream job, so what's
      missing? What do you miss there? What has changed? What would have to change for you to stay? What would
      make you stay in a place? What must your next role have? What would the next place need to have for you?
      What would you like to find instead? What would you like to be doing? What are you looking for? What
      does great look like for you? What matters to you? What is important to you in a job? When do you feel
      that a job is worth it? If I could paint you a picture of the right job? What gets you out of bed in the
      morning? Where do you see yourself in five years? What would make you turn an offer down? What would
      stop you from taking it? Is there anything that would be a no for you? What do you not want any more?
      What do you like about your work? What interests you about us? Why this company? Is it the nights? Is it
      the money? Is it your boss? What's prompting this conversation? What got you thinking? What's bugging
      you? What's the itch? What happened? What's not working for you there? What would you change if you
      could? How happy are you there? Are you unhappy? Is it just the cash that's got you looking? So why not
      stay? Why now? Why after all those years? Why would you give that up? What would tempt you away? What
      would better be? If you had a free wish? What's on your wish list? What does the right job look like?
      What kind of place would suit you? What sort of company would you like to be in? Big company or small?
      Are there sectors you'd avoid? What are you not prepared to do? What do you never want to do again? What
      do you enjoy most? Which part of the job makes you happy? What's the best part of your day? What do you
      want to do next? What's the next step for you? What do you want to learn? Do you want to lead people one
      day? How important is the title to you? What does your family say? What made you apply? What caught your
      eye in the advert? There must be a reason? So what's up? What has happened that you called us? What
      would be different at the next place? What do you need from a boss? Where do you draw the line? Is there
      anything you wouldn't do? What's the matter with it? How long can you go on like that? What would you
      miss if you went? What made you write to us? And what do you want instead? What's the dream? Why not
      simply stay? What would you take with you if you could? And the straw that broke the camel's back? When
      did you start thinking about it? How long has that been going on? Have you told them that? What would
      your wife say you should do? And if they offered you more money to stay? What's the one thing it needs
      to have? What would a good Monday look like? What sort of people do you want around you? Which company
      do you admire? What do you want to have done in three years? What would be a step back for you? What's
      the worst job I could offer you? What would make you hang up on me? Is it about the people or the work?
      What keeps you there, then? So why us? What did you think when you saw the advert? Why would anybody
      leave a place like that? What's it like there since the takeover? Is it true that they're closing? Do
      they know how you feel? What did you want to be when you were small? What would you do if money didn't
      matter? And where would you like to end up? What do you need to be happy at work? What shouldn't it be
      under any circumstances? Could you imagine staying? What does the next one have to do better?`,
    said: `
      Honestly, it's the nights. I'm tired, to be honest. I'm bored, I do the same thing every day. There's
      nothing above me, my boss isn't going anywhere. There's nobody left to learn from. There's no way up
      there. I've learned all I can there. We got bought in the spring, and since then every decision takes
      months. They cut our budget by a third and my project is on ice. They cut our territories in half and
      kept the targets. They're moving everything to a new pattern and I can't do that any more. They keep
      changing the plans on you. They told us to be back in the office four days a week. They're closing the
      site next year. They made half of my team redundant. We've lost eight people since Christmas and
      nobody's been replaced. My old boss retired and they never filled the post. The new manager doesn't
      listen to anybody. The owner wants to do everything cheaper. I didn't learn this for fifteen years to
      open boxes. I could stay, but I'd die of boredom. My son starts school in September, I want to be there
      for him in the afternoon. My partner has taken a job in Bristol, so I'd follow her. With two kids I
      can't do that. I want to be closer to the customers. I just want to know what I'm doing next week. I
      want to build something again. I'd love something with normal hours, where I see the same people. I'd
      like to lead a team of my own. I don't want to be on the floor at fifty. I'm not going to a company with
      no customers again. I want to see the stuff out there. When I see that it helps people. A small place
      where I can decide things myself. A product that people actually need, and a good boss. Fixed days, and
      a chance to get into planning. Proper staffing, and somebody who listens. Number one in the department,
      in a smaller business. Ideally something with water, and a proper workshop. Gambling, and five days in
      the office. A long drive, I'll never do that again. I love the work, I just don't want to go home every
      day like that. Everybody there is about to leave. It's been sold to a chain, and now I've got twelve
      minutes for each patient. They owe me for six weekends, and every time I ask there's a new excuse. I'm
      sick of fixing what others promised. I don't want to be the person who only comes when somebody gets
      fired. The company has been up for sale for a year, and nobody tells us anything. My hours were cut. My
      contract runs out in March. I was passed over for promotion twice. They promised me a team and it never
      came. I'm not allowed to decide anything. Half of my day is meetings. It's the same forms day in, day
      out. It has become all about the figures. The mood is bad since the merger. I haven't had a pay rise in
      four years. I don't get on with the new boss. I get home at eight, and my daughter's in bed. We've just
      had a baby. We're moving back to be near my parents. My back won't do it for ever. I've done that for
      ten years, it's enough. I need something new to get my teeth into. I want somebody who asks me first. I
      want to be outside more. I want to work with people, not with spreadsheets. I want my Sundays back. I'd
      like to specialise. I'd like to see a project through to the end. I'd like to run my own shop one day.
      I'd love to be part of a small team again. An independent place, where I've got time for people. A
      company that's hiring, where I report to the top. Somewhere I can grow into a manager's job. Somewhere
      that trains people. A boss who knows the trade. Less travel, more responsibility. No on call, I've done
      my share of nights. Tobacco and weapons. I wouldn't work for a call centre. Being watched all the time,
      I couldn't stand that. I enjoy the training most. Seeing the children's faces. What I like is when a
      plan comes together. I've always liked your shops. They've shut the canteen and now they want to shut
      the plant. They've taken on a new manager who counts our breaks. They've put me on my own on a Friday
      night, and it's not safe. I'm tired of weekends. I'm tired of being told one thing on Monday and another
      on Tuesday. I asked for a course three times, and got a mug. I've gone as far as I can there. My heart
      isn't in it any more. The work has dried up. The drive is killing me. My mum isn't well and I need to be
      nearer. Nothing with flights. Nothing where I have to sell on the phone. It has to be near the kids'
      school. It must be a place where people stay. I'd take a step down for a good team. I'd like to be my
      own boss in a way. A proper contract, not a zero hours one. Daylight, I've worked in a cellar for six
      years. To learn the trade from somebody who knows it. I want to finish my exams, so they'd have to give
      me the time. They've lost the airport, so there's no work for half of us. Since the merger there's a
      form for the forms. He takes the credit for my work. The founder has sold up, and the new people only
      look at the figures. They've brought in a consultant with a stopwatch. They've moved us to an industrial
      estate, it's an hour each way. They won't replace anybody who goes. Half of the team has gone since
      Christmas. The orders have halved, you can see where that's going. They said there'd be a pay rise, and
      then there wasn't. I haven't learned anything new in two years. I'm forty, it's time. I want my own
      shop. I want to be home when my children come from school. I don't want to sit in front of a screen for
      another twenty years. I'd like to work with wood again. I'd like to be somewhere where they know my
      name. I'd like a place that pays for the next exam. I need it to be quieter, I'm not twenty any more.
      Only if I don't have to wear a tie. I'd never do door to door again. No more shifts, I've promised my
      wife. A contract without an end date. Something where you see in the evening what you've done. People
      who laugh now and then. The library closes three days a week now, and I'm not allowed to order books.
      The hotel has bought plastic flowers. My boss is seventy and he won't hear of anything new. The
      airline's been sold again, the third time in six years. A machine translates it now and I only correct
      it. They send me to court and then they cut it down to five lines. They're closing the branch, and the
      next one's forty miles away. The drawings go to a drawer, nothing gets built. It's the noise, I can't
      hear my own thoughts. All I do is reset passwords. We release whatever, whether it's been tested or not.
      Every week there's a new idea from above, and the old one's dropped. I was promised a partnership, and
      then the nephew came. The chairman's retiring and I don't fancy the next one. I'm a number there. I'm
      paid for eight hours and I work eleven. The tips have gone since everybody pays by card. My hands, I've
      had three operations. There's no money in milk any more. We're two short and nobody's looking for
      anybody. I bring it home with me at night. I've been in that room for nine years. They want me to sell
      things that people don't need. I don't believe in the product any more. I'm always on a plane. I've
      applied for the deputy's job twice, they took somebody from outside. My husband's got a post in Leeds,
      so we're moving anyway. I want to be near my grandchildren. I'd like to use my Spanish again. I'd like
      to make something that lasts. I'd like to be asked before things are decided. I want to learn how to run
      a business. I'd like to go back to the bench. A place that's open to new things. A firm that isn't run
      by accountants. A team that talks to each other. Time for each patient. Somewhere I don't have to fight
      for every screw. Decent tools and a warm place to work. Something with animals. A proper induction, I
      was thrown in at the deep end last time. That they let me finish my degree. It mustn't be open plan. Not
      weapons, and not cigarettes. If I had to be on the phone all day, I'd say no. I couldn't work for
      somebody who shouts. I like the early mornings, before anybody's there. I like it when a customer comes
      back. I love the planning, I hate the meetings. Not the title, I don't care about that. The founder
      died, and his sons don't speak to each other. They've cut our training days. My post goes to Warsaw.
      We've had three directors in two years. There's a hiring freeze, so I do my own job and Martin's. The
      big customer's gone, and he was half of our work. They've taken away the company car and given us a
      bicycle. The lease runs out, and nobody knows where we'll go. They're turning it into flats. They've
      bought a machine that does what I do. The new owner wants everything cheaper, including me. I was told
      that I'm too expensive. My team's been split up. It used to be about the patients. They check how long
      I'm in the toilet, no joke. I've had the same job title for eleven years. I asked for four days a week
      and they laughed. I'm always the one who stays until the end. I can't remember when somebody said thank
      you. I'd rather leave before I'm pushed. I've had enough of driving. I want to see my boys grow up. I'd
      like to have a say. I want to do the whole thing, not just one screw. I'd like to go deeper, not higher.
      I'd like to teach what I know. I've always wanted to work for a museum. It should be a place where it
      doesn't matter that I'm fifty eight. Only something with a future. No travelling, I've got a garden. I
      won't cold call, I'd rather sweep the street. As long as I don't have to manage anybody. Somebody who
      tells me when it was good. A small team, a clear plan and a window. The chance to become a partner one
      day. That I can take my dog.`,
  },
  {
    label: 'Working together',
    side: 'reference',
    names: `relationship, how they know each other, work together, worked together, working together, how long did       they work, connection, how they worked, how do they know, how long they worked, who they are to each       other, their connection, source, who is speaking, the referee, the reference, how they met, history, how they came to know`,
    asked: `
      How do you know each other? How do you know him? How did you work together? How long did you work
      together? Where did the two of you meet? In what way were you connected? What was your connection? What
      was your role, and what was hers? Were you her manager? Did he report to you? So you saw him every day?
      When was that? What was she responsible for? He's down as having worked for you? What's your
      relationship to him? Were you colleagues? Was she in your team? How closely did you work with her? How
      long was he with you? In which years was that? What job did she do for you? What was his title? When did
      she join you? Where do you know her from? What was he to you? How come you know her? How far back do you
      go? What were you to each other? In which role did you see her? How often did you see him? From when to
      when was that? How did your paths cross? Was he one of yours? And what was your job in all that?`,
    said: `
      I was her boss for four years. I was his line manager from twenty eighteen until last summer. I was the
      site manager, and he ran the electrical side. I was the client, he ran it for the contractor. I'm the
      deputy head here, and he was in my department. I hired her as an account manager and promoted her after
      a year. He reported to me for two years. She worked for me at the hospital. We worked together on the
      same team. We shared an office for three years. That was about two and a half years. Three years, from
      the first day to the opening. He was my assistant manager, from when we opened until this January. She
      was my deputy for two years. He was one of my drivers. I was head of the ward when she was a student
      there. I supervised her thesis. We were partners on the same beat. He came to us as a trainee and left
      as a supervisor. She did our accounts from twenty nineteen on. We ran the shop together. I've known him
      for ten years, five of them as his boss. Her desk was opposite mine. He was our sales manager for the
      south. She ran my front office for six years. He was on my crew, from twenty fifteen to twenty nineteen.
      I took him on straight from school. I was the matron when she was on the ward. We sat in the same van
      for two years. I had the shop next to the office she worked in. I was his teacher first and then his
      colleague. She looked after my mother for three years. I was chairman of the club, and he was the
      groundsman. He drove for me, from the first lorry to the tenth. She was my trainee, and then my deputy,
      and then my boss. I was on the board when he ran the place. He did my garden for eight years. We taught
      at the same school, our rooms were side by side. I took her on in 2013 and she left last spring. He was
      in my regiment. She sang in my choir and kept my books. I was her customer for a long time before I was
      her boss. I led the project and he wrote the software for it. I was the one who hired her, in 2016. He
      was our caretaker for eleven years. We ran the festival together, four summers. She was at the next
      desk, and later she worked for me. I was her supervisor on the ward from 2018 to 2022. He reported to my
      deputy, but I saw him every day.`,
  },
  {
    label: 'Strengths',
    side: 'reference',
    names: `went well, personality, character, strengths, strength, good at, do well, does well, qualities, what       stands out, praise, positives, examples, best side, where they shine, what they do well, what they are       like, how they work, at their best, pluses, plus points, good sides, what was good, working style, good side, the good, positive, what she is good at, what he is good at`,
    asked: `
      What are her strengths? What would you say he does really well? What does she do better than others?
      What was she good at? What stood out? What did you like about him? What impressed you? What did she do
      for you? What did he achieve? How did she do that? Which result do you remember best? What was he like
      to work with? And what was that like? What was she like with her people? How was he with the
      apprentices? How was she with customers? Did people enjoy working for him? How did she deal with
      pressure? How does he take it when somebody disagrees with him? Was she reliable? Could you trust him?
      What did you see when you watched him work? And outside the office? Can you give me an example? What do
      you miss most about her? What did he bring to the place? What was he known for? What made her special?
      What could you rely on him for? Did you ever leave him in charge? Did she take responsibility? How did
      he get on with the others? How did she get on with the parents? What did the customers say? What was his
      work like? How good is she with computers? How does she work when it gets busy? How quickly did he
      learn? What was her biggest success? What did she change? Where does he shine? Tell me something he did
      that you still remember. What would the team say about her? Is he honest? Can she lead people? What did
      she do well? What's he like? What comes to mind first? Was he any good? How did they take to her? What
      would you praise? Why did you like having her? What would the customers say? How did she handle
      difficult people? Where did he make a difference? What could she do that you couldn't? When did you
      think, I'm glad he's here? What was the best thing about having her around? How did he treat people? Was
      she good with money? How was he in a crisis? What did the others say about her? Did people listen to
      him? What will you miss? What made her worth her money? Where was he better than you? What would have
      gone wrong without her? Did she have ideas? Can you trust him with money? What was she like under fire?
      How did the customers take to him?`,
    said: `
      He thinks ahead, we never once waited for him. She listens. She's the most reliable person I've had. He
      never missed a day. He was always the first one in. He's straight with you, if something's wrong he says
      so the same day. She took over the weakest region and doubled it in two years. When the supplier went
      bust he had a new one within ten days. Sales went from one million to nearly three. Our pass rate went
      up to seventy eight percent in his second year. I never had to ask where we stood. Every Friday there
      was one page in my inbox. She went to see every single customer and asked what was wrong. Patient, two
      of them passed their exams with him. Very loyal, nobody left her team. The people adored him, he knew
      all their names. The customers loved her. He started a club, and he covered for colleagues without being
      asked. He could take the ones who had given up and get them going again. She stays calm when everybody
      else is shouting. She learns fast, after a week she ran the till alone. He goes quiet, and comes back
      the next day with a better idea. He finds mistakes that nobody else sees. She's brilliant with difficult
      people. He's funny, everybody likes him. Regulars, he'd remember what everyone drank. He sorted out the
      ordering, and got the waste down from forty pounds a day to five. I went away for a month and didn't get
      a single phone call. They'd have walked through fire for him. You can give her anything and it gets
      done. She never needed to be told twice. He has an eye for detail. Her files were perfect. He's a
      natural with children. She gets a room to listen. He brought in the biggest customer we ever had. She
      cut our costs by a fifth. He fixed machines that others had given up on. She stayed until two in the
      morning when the system was down, and nobody had asked her. He always had a plan B. He treats the
      cleaner like the director. She's honest, even when it hurts. He'd be there at six with a coffee for
      everybody. The parents asked for her by name. She taught herself the program in a weekend. He kept the
      team together when times were bad. She writes beautifully. He's quick, and he's careful, you don't often
      get both. Nobody knows more about engines than he does. Very good, actually, they still talk about her.
      The phones were dead one morning, and she had us on mobiles within the hour. There was this customer who
      shouted at everybody, and with her he was a lamb. You'd give him a broken pump on Monday and it ran on
      Tuesday. She'd have the list ready before I thought of it. He's as honest as they come. She never let a
      child go home crying. I could send him anywhere. He made the new ones feel at home. She remembers every
      face. He kept us out of trouble with the inspectors. She'll tell you first when it burns. If something
      breaks, he's already got the spare part. She found a mistake in the contract that would have cost us a
      fortune. He got the old men to take their pills, which nobody else could. She turned a shop that lost
      money into one that made some. He never raised his voice in six years. She'd come in on her day off if
      we were short. He wrote everything down, so anybody could take over. The children hung on her every
      word. You forget that he's there, it just runs. She had the whole team laughing on the worst days. He
      stood up for his people. She trained half of the girls who are here now. He asks the question that
      everybody else is afraid of. She could calm a horse with one hand. He found three thousand pounds that
      nobody had missed. She got forty people to sing who couldn't. He never left before the last patient was
      seen. You could eat off the floor in his workshop. She had an answer before the customer had finished
      the question. He got the old machine running with a paper clip. When I was ill she ran the whole thing
      for two months. He tells you the truth, and he does it kindly. She doubled the number of members and
      halved the rows. He knew every screw in that building. She'd rather ask twice than get it wrong once. He
      could explain it to my mother. We got the contract because of her. The night staff loved him, and they
      don't love anybody. She kept her word, always. He made us laugh when there was nothing to laugh about.
      Whatever she signs is right. He could smell a fault before the machine stopped. The parents queued up to
      get into her class. I gave him a wreck of a department, and he gave me back a team. She got the money in
      from people who never pay. When the river came up, he was there at four in the morning with sandbags.
      You'd ask her on Monday and have it on Tuesday. He remembers what you told him three years ago. She has
      a way of saying no that people thank her for. He saved us a fortune on the heating. She's got a memory
      like an elephant. There wasn't one complaint in five years. He took the new ones under his wing. I could
      go on holiday without my phone.`,
  },
  {
    label: 'Weaknesses',
    side: 'reference',
    names: `areas to grow, what to watch, to watch, be careful, weaknesses, weakness, concerns, watch out, development areas, development, improve, improvement, risks, struggles, needed support, needed help, negatives, downsides, red flags, criticism, the catch, weak spots, weak sides, growth areas, what went       wrong, where they need help, watch outs, blind spots, minuses, minus points, doubts, what to look out       for, pitfalls, where they struggled, less good, bad sides, bad side, weak points, the bad, the less good, not so good, flaws, faults, negative`,
    asked: `
      What are her weaknesses? Where did he struggle? Where did they need help? What isn't he so good at? What
      could she do better? Is there an area where she could still grow? What would you change about him? Now
      the tricky question, where does he need support? What did you have to talk to him about as his boss? Did
      you ever have to tell her off? Did he ever lose his temper? What drove you mad? What should they watch
      out for? Any concerns? Was there ever a problem? Did that get sorted? How did she take criticism?
      Nobody's perfect, so what's the catch? And the flip side? What's the other side of the coin? What was
      less good? What did you argue about? Was there anything that got on your nerves? Where would he need
      somebody at his side? What should she learn? What would you tell her to work on? Did he make mistakes?
      Was she ever off sick a lot? Was he always on time? If you had to complain about something? Any
      reservations? What would the team complain about? How does she cope with stress? Was there anything you
      had to watch? What would you keep an eye on? And where was she not so strong? What did you have words
      about? Where would you help her? What's the price you pay for that? What did he get wrong? And where did
      the shoe pinch? What made you sigh? What would you rather have done yourself? Where did you have to step
      in? Was there a complaint? What did you tell him more than once? What's the thing I'll find out after a
      month? And what about the shadow side? What would his wife complain about? What did you have to get used
      to? Where would she need a hand? Is there a but? What wasn't in his letter of reference?`,
    said: `
      Paperwork, I had to chase him for it most months. Marking, it piled up and people noticed. She says yes
      to everything, I had to stop her from taking on more. He can't let go of details. He was checking
      everything twice at midnight. He doesn't suffer fools. One of our people still won't speak to him.
      Numbers aren't her favourite thing. Her forecasts were always too cheerful. His reports were late. She
      could be too direct. He's not the best at planning. He can be impatient. She's a bit shy in big
      meetings. She struggled with the new system at first. He took things personally. He sometimes forgot to
      tell the others. Once, with a customer, and he apologised after. Partly, we took some work off him and
      it was better. Punctuality, he was always ten minutes late. Mornings, he's an owl, so I gave him the
      late shift in the end. He's a bit too soft on people, if I'm honest. She takes on too much and then
      works all night. He talks too much. She's not a morning person. He hates forms. Delegating, she'd rather
      do it all herself. He gets lost in the details. She isn't very organised, her desk was a disaster. He
      can be loud. When he's stressed he snaps at people. She needed a lot of time to decide. He had trouble
      with one of the older colleagues. Computers aren't his thing. She gave up too early sometimes. He wasn't
      always on time with his reports. I had to remind her of deadlines. Her spelling is terrible. He can't
      say no to a customer. It took her a while to trust the others. You'll have to chase him for receipts.
      You'll want to check her figures. She'd rather not speak in front of people. He'll argue with you about
      the smallest thing. He'd start five things and finish three. Don't let him near the diary. The written
      side, her letters needed a second look. She took it to heart when something went wrong. He lost the
      keys, and nobody got in for a day. She forgets to eat, and then she's unbearable. He once sent the wrong
      letter to three hundred people. He doesn't write anything down. She waits too long before she asks for
      help. He's no good with numbers, I did those myself. She's quick to take offence. He comes across as
      arrogant until you know him. You have to tell her when to go home. He'd promise a customer the moon. Her
      desk looks as if a bomb had hit it. He was late twice a week until I gave him a bicycle. She isn't one
      for big groups. Getting up in the morning wasn't her thing. He'd explain it to you for an hour when a
      minute would do. She can't bear it when somebody does it differently. He never filled in a form in his
      life. She went red when she had to speak to the board. He bought things without asking. You couldn't
      reach him after six, and sometimes not before. She took on the whole world's troubles. He's slow,
      there's no other word for it. She'd cry if you raised your voice. He thought he was always right, and he
      mostly was. Writing, I had to put the commas in. She was always cold, we had to heat for her in May. He
      wouldn't use the new system, he kept his little book. His desk was a landfill. She never could read a
      map, or a clock. He doesn't hear you when he's working. He'd rather redo it himself than explain it. She
      got on the wrong side of the accountants. I had to read his letters before they went out. He's stubborn
      as a mule. She'll go quiet on you for a day. He spent too long on things that nobody had asked for. Big
      crowds made her nervous. He was always the last to hand it in. She trusted people who didn't deserve it.
      He didn't take it well when I corrected him.`,
  },
  {
    label: 'Reason for leaving',
    side: 'reference',
    names: `
      reason for leaving, reasons for leaving, why they left, why did they leave, how it ended, the end,
      departure, why they parted, why it ended`,
    asked: `
      Why did he leave? Why did she leave you? Why did he move on? Why did you lose him? What made her leave?
      Do you know why he's moving? How did it end? So why isn't he there any more? Why is she no longer with
      you? Did he resign or was he let go? What took her away from you? Why would he want to leave you? Was it
      his decision? What happened in the end? Why did it stop? So what took him away? How did you part? What
      was the end of the story? Why isn't she still with you? Who ended it? What made you let her go? How come
      he's on the market?`,
    said: `
      The job was finished, that's all. His firm had nothing else nearby. Her husband got a job in another
      city, so they moved. His mother fell ill, so he went back home. He wants to stop travelling every week,
      his girls are small. We had to let people go, it wasn't her fault. She got a better offer, I couldn't
      match it. His contract ran out. She wanted to study. He wanted a kitchen of his own, and I haven't got
      one. She wanted to be closer to her family. He wanted more money than we could pay. We closed the
      branch. She went travelling for a year. There was no bigger job for her here. He started his own
      business. It was a fixed contract, and it ended. He moved to the coast with his girlfriend. She had
      outgrown the job. The company was sold and his whole team had to go. The contract with the airline
      ended. She had twins. His knees couldn't take the stairs. We lost the funding. He wanted to try
      something on his own. We had to close the kitchen. Her mother needed looking after. He got a place at
      the university. A big firm came along with twice the money. We parted as friends, she'd simply learned
      all there was. It was a job for two years, and the two years were over. The theatre went bankrupt. She
      followed her heart to Norway. He'd had enough of the mountains. We couldn't give him more hours. She was
      offered a ward of her own. He fell out with my successor. It was for the summer only. We lost the
      licence. She married a farmer in Wales. He'd been here nine years, and he wanted to see something else.
      His eyes got too bad for the work. The money ran out.`,
  },
  {
    label: 'Would work together again',
    side: 'reference',
    names: `hire them again, hire again, rehire, would they hire, verdict, recommendation, recommend, conclusion, bottom line, would they do it again, do it again, again, would take them back, take them back, final       word, in the end, overall, once more, back again, work with them again, work with the person again, hire the person again, take the person back`,
    asked: `
      Would you hire her again? Would you take him back? Would you have her back? Would you work with him
      again? Would you recommend her? If he knocked on your door, what would you say? If she called you
      tomorrow, what would you do? Another project, would you ask for him? Would you give him the job? Any
      hesitation? If he came through the door now? Would he get a job with you today? Would you like her to
      come back? Is there a place for him if he wants it? Would you trust him with your own company? Would you
      want her on your team again? Should we hire him? Would you have him back on your crew? Would there be a
      chair for her? If you were hiring? Would you be glad to see her back? And if she stood at your door
      tomorrow? Would you do it all again with him? If you had a vacancy? Would you send your own sister to
      work for him? And if you could turn back the clock? If she walked past your window?`,
    said: `
      Tomorrow, I've asked him twice already. In a heartbeat. I'd hire him again tomorrow. I'd have her back
      any day. Without hesitation. Yes, absolutely, like a shot. I already have, they said he wasn't
      available. I was sorry when she went. When can you start. Probably not for that job. Yes, but in another
      role. I'd put an apron on him. I'd open a bottle. I'd give her the keys straight away. Any time. Yes,
      and I'd pay him more this time. I'd be on the phone to her today if I had a job. You'd be mad not to
      take him. My door is open for him. If you don't take her, I will. Yes, I would. Not as a manager, but as
      a specialist, yes. I'd clear a desk for her. He can start on Monday. I'd have him back like that. If she
      ever wants to come back, she knows where we are. She'd be first on my list. I'd build a job around him.
      I cried when she handed in her notice. I'd take two of her. Not if I had the choice. I'd think about it,
      to be honest. I'd drive over and fetch him. She could have my own chair. Give her to me if you don't
      want her. I'd want him on any project I do. For the workshop yes, for the office no. I'd say yes before
      you'd finished asking. I kept her mug. His coat hook's still free. I ring her every spring and ask. If I
      had ten of him I'd rule the world. I'd have to think about that one.`,
  },
  {
    label: 'Advice',
    side: 'reference',
    names: `
      how to work with, advice, how to manage, how to lead, new manager should know, tips, management style,
      how to lead them, lead them, for the next boss, for the new boss, management tips, to get the best out,
      how to get the best`,
    asked: `
      What should a new manager know? Is there something his next boss should know? How do you get the best
      out of her? How should he be managed? What kind of boss does she need? Is he ready to lead a department?
      Do you think he could run several projects at once? Could she do a bigger job? Is there anything I
      forgot to ask? Is there anything else I should know about her? What does he need to do well? How do you
      handle her best? What should we look out for in the first weeks? What would you tell his new boss? What
      motivates her? What kind of job would suit him best? How far can she go? Do you think she's ready for a
      bigger team? Where do you see him in five years? What would make it work? How would you get her to stay?
      What would you do on his first day? Could he lead people? What will make her happy? What mustn't they do
      with him?`,
    said: `
      Leave him alone and he'll deliver. He doesn't like somebody standing behind him. She needs a boss who
      gives her room. Give her clear goals and let her get on with it. Tell him things straight. I think so,
      as long as somebody helps him in the first year. With two good people under him, yes. On his own, no.
      Only that she needs somebody to talk to. She's ready for more. Give her time to settle in. Praise him
      now and then, it works wonders. Tell her what you want, not how to do it. He needs something to get his
      teeth into, or he gets bored. She works best in the mornings. Don't put him in a big office. Let him
      talk to customers. She should have somebody who does the paperwork for her. He'd be good in a bigger
      company. Sit down with her once a week. I'd start him with a small team. Don't give him a chair, he
      thinks on his feet. She needs to hear that she's done well. Let her make the plan, and then hold her to
      it. Put somebody tidy next to him. He's made for a small place. Talk to her in the morning, before the
      phone starts. Give him a proper desk and leave him in peace. She'll need somebody for the first month,
      then she'll fly. Tell him when he's done well, he won't ask. I wouldn't put her in charge of a big team
      yet. He should have a number cruncher next to him.`,
  },
  {
    label: 'Salary',
    names: `
      perks, numbers, bonus, offer, what we can offer, salary, desired salary, expected salary, salary
      expectation, salary expectations, salary range, expected package, pay, compensation, package, money,
      earn, expect, get today, wage, rate, day rate, terms, conditions, benefits, holidays, budget,
      remuneration, financials, deal, the deal, what they earn, what they pay, financial, cash, price, cost,
      what it pays, what is on offer, on offer, take home, income`,
    asked: `
      What do you earn? What are you earning now? What are you on? What are you on right now, if you don't
      mind? What do you make? What do they pay you at the moment? What do they give you? Which salary do you
      expect? And you'd be hoping for? And what would it take to move you? And to make a move? What would you
      need? What have you got in mind as regards money? Money wise? Comp wise, where are you today? May I ask
      about remuneration? Let's talk numbers. Can we talk about pay? What figure did you have in mind? Is
      there any wiggle room? Is that before tax? Is there a bonus? Would that do you? What's the salary range?
      What's the budget? What have you set aside for it? What can you afford? What are you paying? Where does
      the money sit? What's on offer? What do you offer? What does it pay? What else do people get? Are there
      any benefits? How much holiday do they get? Could you go higher for the right person? What do you take
      home? What do you take home a week? What's your current package? Your package? And the pay? What's your
      day rate? What do you charge? What sort of salary would that need to come with? What would you want to
      earn? What would you say yes to? What would be fair? Is that your bottom line? Where's your limit? Would
      you do it for less? How much more would you need? Is that with the bonus? Do you get a car? What about a
      pension? What would make it worth your while? What's the damage? What's in the pot? How much have you
      got to spend? What is the role graded at? What band is it? Is there a range? What's the most you'd pay?
      Is there room for negotiation? Do you pay overtime? What comes on top? How many days off do they get? Is
      there a signing bonus? What would you put in the advert? What's the going rate with you? How does it
      pay? What would get you out of bed? What does it say on your payslip? What do you start them at? What's
      it pay? How much are we talking about? What's the least you'd take? Where's the top? What do you come
      out with? What does that come to in a month? Is that your final word? And if there was a car with it?
      How does that sound, money wise? What would the others say they earn? What did the last one get? What
      would you pay yourself? Is there anything on top? What's in the envelope at the end of the month? Would
      you come for thirty five? What do I write in the box that says salary? Is that with or without the
      allowance? What do you offer that the others don't? And if somebody asks for more? What would you need
      to see on the contract? How low could you go? And what does that mean in pounds? What's the going rate
      for somebody like you? How much is a good one worth to you? What is it worth to you? Can I ask what it's
      worth? Do you pay by the hour? And what do they live on?`,
    said: `
      I'm on sixty eight thousand, with a car. I'm at fifty eight now. Thirty four thousand, plus the shift
      allowance. Seventy two, with a ten percent bonus. It's forty four here. It's band six, so about forty
      one thousand. One ten base, two twenty on target. Sixteen fifty an hour, and time and a half after ten
      hours. Eleven pounds ninety an hour, and a bit more for the nights. I get twenty nine five, and the tips
      on top. I earn about four thousand a month. I make ninety five thousand dollars. I wouldn't go below
      thirty eight. I don't want to go under twelve. I'd want to at least match it. I'd like to see a three in
      front, thirty three or so. I'd like to reach sixty five. I'd be looking for eighty five. I'd need a base
      of one twenty five at least. So I'd say fifty two. Eighty plus. I'd think about less if there was
      equity. A bit, if there's a training budget. Between forty two and forty six thousand, depending on what
      they bring. Up to eighty five thousand. Seventy to eighty, and a share of the company. Twenty six to
      twenty nine, we could stretch to thirty for a star. Twenty eight to thirty four an hour, and a dollar
      extra for nights. Thirteen twenty an hour, fourteen ten at weekends. We pay a bonus of one month's
      salary in good years. We do health insurance from day one. They get five weeks off and their lunch.
      Thirty days of holiday, and a bike. There's a pension and a company car. I've got one here at eighteen
      pounds an hour. I'm currently on fifty three, and they pay my insurance. Seven hundred and fifty a week,
      give or take, plus the van. Nine hundred, and I keep the van. Sixty one, plus ten percent, plus private
      medical. I'd take the same for the right people, but fifty eight would be fair. For that title I'd be
      expecting around seventy five. Four hundred a day. Two thousand three hundred a month after tax. Just
      under thirty. Mid forties. Around the fifty mark. It's not the money, but I can't earn less than now.
      It'd have to be ten percent more at least. I'd come for forty. Thirty eight, maybe forty. It's grade
      seven, which goes from fifty five to sixty four thousand, with a fixed bonus. A hundred and ten to a
      hundred and thirty, plus stock. Minimum wage plus tips, I'm afraid. Sixty, and not a penny more. We
      could do a bit more for somebody very good. They get a phone, a laptop and a company pension. Twenty
      five days off, plus the days around Christmas. They can have a flat above the yard for the first half
      year. Free lunch, and a discount in the shop. There's profit sharing after a year. We pay for their
      training. We pay the train ticket. Commission is five percent of what they sell. I get a car allowance
      of four hundred a month. My bonus was six thousand last year. I'd want a pension that's worth the name.
      It's thirty six, plus the shifts. It's twenty eight and a half. Just over the forty. I wouldn't move for
      less than forty one. It'd need a four at the front. They start at two nine, I could go to three two. We
      start them on twenty six and look again after six months. Two six before tax. Ninety a day plus my
      petrol. I get twelve an hour, and double on Sundays. And there's a Christmas bonus. They get their meals
      and the uniform. We'd go to forty for the right one. Thirty one, plus nights. I'm on eighty one base. I
      can go down to thirty nine, no further. Up to five two. Nineteen an hour, and they pay the bus. Four two
      a month, thirteen times a year. Sixty all in. It should have a five in front. I'd swap the car for three
      thousand more. They get thirty five, and thirty seven after the trial period. If they're really good,
      I'd find another two thousand. A day off for their birthday, and as much coffee as they like. The bonus
      is only paid in March, so I'd lose it if I went before. I'm on nineteen four, it's the council scale.
      Sixty two, and they pay the phone. I charge three hundred and eighty a day. Twelve hundred every two
      weeks, before tax. Forty one and a bit, and then there's the shift money. About three thousand in my
      hand. My basic is twenty six, and with commission it was thirty eight last year. It's not great, thirty
      two, but there's a good pension. I get a flat with it, so it's less than it sounds. I'd want to see
      forty five. Five thousand more would do it. If it was the same money for fewer hours, I'd be happy. I
      can't go backwards, I've got a mortgage. For thirty five I'd come tomorrow. I'd be flexible if there's a
      car. It depends on the bonus, but fifty would be the floor. I don't want to name a figure, but it has to
      start with a six. We've got thirty eight in the budget. The last one got twenty nine. It's band four,
      that's fixed, I can't do anything about it. We pay a bit above the others, and we pay on time. Two three
      in the first year, two six after that. They get a share of the tips, that's about two hundred a month.
      There's a clothing allowance and half price on everything. We pay for the course, and they stay for two
      years. Twenty eight days plus bank holidays. There's a crèche in the building. A company phone, but no
      car. No bonus, I don't believe in that. I could go up a little for the right one. Below thirty nine it
      makes no sense for me. I'm at forty six six. Eighty eight, all in. Two thousand nine hundred, and
      there's a thirteenth month. It's twenty one pounds fifty an hour on paper. I get thirty nine and a car
      that's older than me. With the weekends it's just over forty. I've been on the same thirty four for
      three years. Anything from fifty upwards. I'd say between fifty five and sixty. If it's closer to home
      I'd take a bit less. It should be more than now, and now it's forty two. Ten percent on top of what I've
      got, then we can talk. I'd start at forty, if it's forty five after a year. We stop at fifty. They can
      have forty, and if they bring customers, forty four. Three two, three four if they've done it before.
      It's by the hour, fourteen to begin with. The lunch is free and the uniform gets washed. They'd get a
      phone and a key to the gym. We put five percent into their pension. I want a hundred thousand. I want
      seventy five. I need fifty at least. I'd take ninety. Fifty five thousand. It pays a hundred and forty
      thousand.`,
  },
  {
    label: 'Notice period',
    side: 'candidate',
    also: 'Availability',
    names: `
      terms, timing, contract, logistics, practicalities, notice period, notice, notice periods, leaving date,
      how soon, when they are free, when they can leave`,
    asked: `
      What's your notice period? And your notice? How long would they keep you? How much notice do you have to
      give? How much time would they need to replace you? How tied in are you? If they said yes, how fast can
      you get away? And from a yes, how many weeks until you're there? How quickly could you get out of your
      contract? Would they let you go earlier? How long before you could walk out of there? What does your
      contract say? How long are you bound? And there's a three month notice, presumably? What would you owe
      them? How long would you have to stay? Do you have to work your notice? Have you handed in your notice
      yet? Would they let you leave early? How long do you need to wrap things up? And how long would they
      hang on to you? How long do they want you to stay? How do you get out of there? What have you signed?
      What if you told them tomorrow? Do they know that you're looking? How do you leave a place like that?
      What's the rule with you? How long are you chained to the desk? Can you get out of it sooner? When would
      you have to tell them? How long before they let you go? What does it say in the small print? And then
      you'd still be there for how long?`,
    said: `
      Four weeks. Three months, I'm afraid. I have to give eight weeks. I'm only on a week. They need eight
      weeks from me. A month, but I've got holiday left. It's three months in the contract. Two weeks' notice.
      They might let me go after two. I've got two weeks' leave, so call it six. I'm bound until the end of a
      quarter, with six weeks. I'd work my notice properly. I haven't told them yet. It says twelve weeks in
      my contract. They'll hold me to it. I'd give them a fortnight. I've told my boss I'm thinking of going,
      so we could agree on two. Six weeks to the end of the month. I'm still on probation, so it's a week. One
      month, like everybody. None, I'm a freelancer. I already handed it in. I'd have to finish the term. Half
      a year, but nobody keeps to that. A calendar month. Thirty days. I'd be out in no time. Ten weeks. Two
      months to the end of a month. A week, we're all on weekly. Till the end of term. They'd want me to train
      the new one first. Three weeks, if I tell them on a Friday. I can only give notice once a year, at the
      end of July. Six months, it's a public job. They'd want the full three months out of me. Nothing, I'm on
      a day to day contract. Four, but I'd ask for two. Five weeks. Six weeks to the end of the quarter. Just
      a fortnight. Two months, but he's a reasonable man. It's a month for every three years, so it's three.
      They'd have to find somebody first, I'd give them until the summer. I've already told them. I'd have to
      see the school year out. I'm freelance, so whenever this job's done. By contract it's twelve, in
      practice it's four. I can only go at the end of a quarter. Three months, and they count from the first.
      There's one day a year on which I can give notice, and that's the thirtieth of June. I think it's four
      weeks, I'd have to look. Seven weeks, if you count the holidays. They'd have to let me go by Christmas.
      I could be out by the end of the month.`,
  },
  {
    label: 'Availability',
    also: 'Notice period',
    names: `terms, timing, timeline, free, first day, first possible day, logistics, practicalities, dates, start, availability, start date, starting date, start, available, dates, when could they start, earliest start, when they could come, when they can come, how soon, when they are free, when it starts, starting, when, deadline, when and where`,
    asked: `
      When could you start? When can you start? When could you be free? When would you be able to begin? How
      soon could you be there? And if we found something, how soon? What does timing look like on your end? If
      somebody said yes tomorrow, when could you be free? When do you want them at the desk? When do you need
      them by? When should they start? Is there a date you have in mind? And when can they start? How urgent
      is it? When could we have you? And the ideal first day? What's your earliest date? From when are you
      available? How long until you're ready? When does it have to be filled? When should they be in place? Is
      there a deadline? Any holidays booked? Would January work? When would you want to begin? When would you
      like them? When does it start? When's the latest? Could you do the first of the month? When do the doors
      open? What's the date I should write down? Is there a day when it has to be done? How long can you wait?
      Would next month be too early? Which date are we talking about? Would the first suit you? When does the
      old one go?`,
    said: `
      I could start on the first of April. I could join in May. After Easter, I can't leave them before that.
      I'm free from the twentieth of August. I can start straight away. I'd want to wait for my bonus, that
      pays out in October. Not before the summer. After that, two weeks. So, the first of June. First of May,
      so that there's a handover. September at the latest. The plots start in April, so the middle of March.
      As soon as possible, yesterday. It has to be before Christmas. I'm off to Spain on the tenth of June, so
      after that. From the beginning of next month. I could do Monday. Tomorrow, if you like. In about six
      weeks. Before the next audit, so the beginning of November. In time for the season. At the start of the
      school year. The first of the month would be easiest. I've got a wedding in July, otherwise I'm free. By
      the end of the summer. When the new site opens, in March. The sooner the better. I'd like a week off in
      between. I've got two weeks in Portugal booked in August. I'm getting married on the third of May, so
      not that week. From the Monday after. Once the exams are over, in July. I need them before the summer
      rush. By the time the new hall opens. I'm away from the tenth to the twenty fourth of July. Not before
      my exam in September. I could come for a trial on Thursday. Our own client wants a name by the
      fifteenth. The season starts in April, so they should know their way around by then. From the ninth of
      January. The week after next. Once my replacement's found. As soon as the baby's in the nursery, that's
      in August. I'm yours from Monday. In the new year. Not before the harvest's in. I'd like to have the
      summer with my children first. When the ship's back, on the fourth. We open on the second of May, and
      they should be there two weeks before. I need them yesterday. By the time the clocks change. There's no
      rush, I'd rather have the right one. By the first of September at the latest, the school starts then.
      Straight after the holidays. As soon as I've handed over. The client has promised it for the tenth.
      There's a gap from the fifteenth on. I'd rather start on a Monday.`,
  },
  {
    label: 'Place of work',
    names: `logistics, practicalities, distance, home office, where they would work, location, place of work, where       they live, relocation, relocate, move, remote, remote work, home office, commute, travel, office days, on site, living, getting there, where they are based, home and travel, geography, region, place, home, willing to move, would move, when and where, where`,
    asked: `
      Where are you based? Where do you live? Where's home? How far would you travel? Would you move for the
      right place? Would you move? Would you leave Turin? Could you see yourself abroad? How do you feel about
      the Royal, it's a bit further out? Could you come into the office? Do you need to work from home? Do you
      drive? Could any of it be done from home? Do they have to come in? Do they have to be in Berlin? Office
      based, I take it? Is it remote? How many days in the office? Is there any travel? Would you consider
      Preston? Is that too far for you? How do you get to work? How many days do you like to be in? Do you
      want to work from home? Is the desk here in Leeds? Which office would it be? Where would they live?
      Where would they be based? Could they work from anywhere? Would you go abroad? Are you mobile? Have you
      got a car? Are you tied to the area? Would your family come along? Whereabouts are you? Can you get
      there? Where's the job? How far is that for you? Is it the one by the station? Whereabouts in the city
      are you? How do you get about? Is that doable from where you are? Would you stay there during the week?
      Where would their desk be? Could somebody do it from Manchester? How would you get there in the morning?
      Could you live with the distance?`,
    said: `
      I live just outside Ludlow. In Hebden, so Leeds is an hour by train. I'd do up to forty minutes in the
      car, not more. I did ninety minutes each way once. I don't drive, but the bus is fine. For the coast,
      yes, but not London. I'd go abroad, yes. My wife works from home, so we're quite free. My husband can
      work from anywhere. I'd like two days a week at home. I can't move, the kids are at school here. One day
      a week at most, for the books. Tuesdays and Thursdays, the rest is up to them. The first three months in
      the office, after that two days at home. Berlin or anywhere within two hours' time difference. We meet
      in person once a quarter. It's all on site, you can't do that from home. They'd travel to customers
      about once a month. That's twenty five minutes, so yes, gladly. I'm in Reading. I'm near the station, so
      anywhere on the line works. Two, three at a push. I'd rather not sit in a train for two hours. Anywhere
      in the north. We've just bought a house here, so I'm staying. I could rent a room during the week. I
      need to be home for my kids, so nothing over half an hour. We're relaxed, two days in the office are
      enough. They can live wherever they like. They'd be at our head office in the centre. It's in the middle
      of nowhere, so they need a car. They'd spend half of the week on the road. At the factory, every day.
      We've got a room they could stay in. Mostly from home, with a trip to Paris every month. I'm ten minutes
      from the ring road. I take the bus, so it has to be on the line. I don't have a licence, I cycle. I'd go
      as far as Derby. The shop's in the old town, there's no parking. They'd start in Leeds and move to the
      new place later. I've got no car, but there's a train every half hour. I'd move, if they help with the
      flat. I won't go further than the river. I live over the shop. It's out by the airport, you need a car.
      They could do the paperwork at home on Fridays. I'm in the old town, five minutes from the bridge. An
      hour and a half each way is too much. I'd go to Scotland tomorrow, if I'm honest. We've got two horses,
      so we're not moving. I cycle, so five miles is my limit. I share the car with my wife, Tuesdays and
      Fridays it's mine. I'd stay over one night a week, no problem. It's on the industrial estate, behind the
      petrol station. They can work from home when they've settled in. We're all in on Wednesdays, otherwise
      it's up to them. You can't bake bread from home. They'd need to live within half an hour, for the call
      outs. There's a train, but not after nine. I've just moved to the coast, so it'd have to be down here. I
      could do two days in London, if I can sleep at my sister's. It's half an hour by tram. Everywhere but
      the north, I've done my time there. They need to be on the spot, the machines don't come to them.
      Wednesdays at home, if they like. They can sit wherever they want, as long as the line's good.`,
  },
  {
    label: 'Working hours',
    names: `
      terms, conditions, hours, working hours, working time, working pattern, shifts, shift pattern, part
      time, full time, rota, days and hours, deal, working week, when they work, time`,
    asked: `
      Could you do full time? Do you need full time? Full time? Would you do nights? Could you work weekends?
      What are the hours? Which shifts is it? And that's four to midnight? Is it part time? How many hours
      would you like to work? Do you mind early starts? Is weekend work okay? Is there a lot of overtime? When
      does the day begin? Could it be split between two people? Would eighty percent work? And the hours?
      Would they have to do weekends? What time do you start? How late does it get? How many evenings is that?
      Would mornings suit you? Can it be done in four days? What about the weekends? When's the day over? How
      many hours are we talking about?`,
    said: `
      I'd rather do three long days. Thirty four hours, something like that. Four and a half days would be
      ideal, I collect my son on Fridays. No more than one weekend a month. No nights. I like nights. Yes, but
      I'm open to four days. Three thirty to twelve, Monday through Thursday. It's three long days one week
      and four the next. Eight to four, with half an hour for lunch. Ten hours with overtime if they want it.
      I can't do evenings. Mornings only, until the little one is at school. Thirty hours would suit me. I
      don't mind weekends, as long as I know in advance. Earlies are fine, I'm up at five anyway. Nine to half
      past five, and Fridays until three. One Saturday in three. It's forty hours, but nobody counts. They can
      start when they like, as long as the work gets done. Two shifts, six to two and two to ten. We close at
      Christmas. Term time only. Six days on, three days off. Seven to three, and every other Saturday. Five
      mornings a week. I need to be gone by four on Wednesdays. It's days only. Twenty five hours, spread as
      they like. It's six till two one week and two till ten the next. I can do any day except Wednesday. It's
      thirty hours, and it won't be more. They start at seven, and at four everybody's gone. Twenty hours,
      spread over four mornings. I've got Fridays off and I'd like to keep it that way. I do earlies and
      lates, but no more nights. Evenings are fine, I'm an owl. I can't do school holidays. Ten to six, and
      one Saturday in four. It's split shifts, lunch and dinner. Four on, two off. They can have half days on
      Fridays. It's full time, but I'd think about thirty hours. I'd like to drop the nights. Thirty two
      hours, that's what I've got now. They'd do three evenings and every other Sunday. It's eight till one,
      Monday to Friday. We're closed on Mondays.`,
  },
  {
    label: 'Other talks',
    side: 'candidate',
    names: `
      other talks, other companies, other interviews, other offers, other processes, competing offers,
      competition, who else, other irons, rivals, competitors, where else, market`,
    asked: `
      Is there anybody else in the picture? Are you talking to anybody else? Are you deep into anything with
      other people? Any other irons in the fire? Do you have other offers? Have you applied anywhere else?
      Have you had a word with any other agencies? Who else knows that you're looking? How far along are you
      with them? What else is going on? Anyone else chasing you? Am I the only one you're speaking to? Are you
      in talks elsewhere? Have you had any interviews yet? Are there other things cooking? Has anybody made
      you an offer? What else have you got on? When do you have to tell them? How serious is it with them? Are
      you seeing other people? Where else have you been? Who else has written to you? Is anybody else
      interested in you? Is there a queue for you? Are you promised to anybody? How serious are the others?
      Where do I stand on your list? By when do they need to know? How many people are you talking to? And if
      they say yes first?`,
    said: `
      I've got an offer from an insurance firm on the table. I've got another offer from a bank, and I have to
      answer them by Friday. I have to answer them by the twentieth. There's a parcel company, I'm seeing them
      on Tuesday. I'm in a final round with a payroll company next week. I had a first talk at the university,
      they decide in February. I've sent my CV to one company, but I haven't heard. I have a second interview
      next Thursday. One, but they never rang back. You're the only one I'm talking to. A headhunter called me
      last week. A charity has asked me in for a day, but they can't pay. I should mention that I'm down to
      the last two at another place, they'll tell me on the ninth. I've had an interview with a rival of
      yours. My old boss wants me back. Two agencies have my CV. There's a hospital that's interested. They've
      made me an offer, but I'm not sure about it. I've got to let them know by Monday. I said no to one last
      week. Not yet, you're the first. I'm waiting for an answer from the council. Somebody wrote to me on the
      internet, but I haven't replied. Another firm wants an answer by the end of next week. I've got a trial
      day at a bakery on Thursday. I was second for a job at the airport. There's an offer from my cousin's
      firm, but I'd rather not work with family. I'm seeing a hotel on the ninth. The interview at the council
      is on Tuesday week. There's a shop in town that would take me tomorrow. They've sent me a contract, but
      I haven't signed it. I've got a second meeting with a school on Wednesday. The hospital has offered me a
      place, I've got ten days to say yes. I turned one down last month, the boss was rude. There are two
      others, but they're slow. A friend's asked me to join her business. I've only applied to you. They've
      asked for my references, so it looks serious. I'm meeting the owner of a café on Saturday. I've had a
      talk with a theatre, and they'll ring me on Monday. There's a bank that's made me an offer, it's good
      until the twelfth. I'm one of two at a school in Kent. I'm having lunch with a competitor of yours.
      Nobody else knows, only you.`,
  },
  {
    label: 'To bear in mind',
    side: 'candidate',
    names: `
      limits, restrictions, constraints, bear in mind, health, permit, visa, right to work, obstacles,
      circumstances, what could stop it, life situation, private life, personal circumstances, family, things
      to check, to check, open points, open questions, could stop it, could go wrong, in the way, snags, hurdles, complications, worries, open issues`,
    asked: `
      Is there anything else I should know? Is there anything that could get in the way? Do you need a visa?
      Do you need sponsorship? Are you allowed to work here? Is there a clause in your contract? Anything we
      have to think of? Are there any health issues? Is there something you'd rather tell me now? Is there
      anything I need to tell them? Is there anything we should plan around? Would anything stop you? Are
      there any strings attached? Do you have everything you need to work here? Anything a new boss would have
      to know? Do you have the papers to stay? Is there something that could trip us up? Any dates you can't
      do?`,
    said: `
      My work permit runs out in June. I've got the right to work here, I was born in Leeds. I have a visa
      until next spring. There's a clause that I can't work for a competitor for six months. I'm not allowed
      to take customers with me for a year. I had an operation on my back, so I can't lift heavy things. I'm
      diabetic, I need regular breaks. My driving licence has to be renewed in May. I've got a hearing aid, so
      an open office is hard for me. I'm expecting a baby in March. I have to pay back my training if I leave
      before October. I'd lose my redundancy money if I went earlier. I have a small business on the side, and
      I'd like to keep it. I'm a volunteer with the fire brigade, so I sometimes have to run. I look after my
      father two evenings a week. I've got a criminal record from when I was nineteen. My permit is good until
      the end of next year. I've got a bad knee, so no ladders. I can't work with flour, I'm allergic. I
      signed that I won't work for any of their customers for a year. I've got a boy with special needs, so I
      need my phone on me. I'm in court in May, it's about a flat. I'm down for an operation in the autumn.
      I'm deaf in one ear. My residence card has to be renewed in November. I'm not allowed to open a shop
      within five miles for a year. If I go before December I have to pay back the course, that's two
      thousand. I'm a single mother, so I can't stay late without notice. I had a stroke two years ago, I'm
      fine, but I can't drive at night. I'm getting my second jab for the job in March. I've got a holiday
      booked that I won't cancel, the first two weeks of June. I'm on medication, it makes me slow before
      nine. I've lost my licence until August. I'm in the middle of a divorce, so I need to be reachable. My
      wife's expecting in June, so I'd want those two weeks. I've got a permit for two years, tied to the job.
      I mustn't lift more than ten kilos. I've signed that I keep away from their customers until next summer.
      My bonus comes in March, and it's gone if I leave before. I haven't got a licence any more. I was off
      sick for half a year, and I'd rather say so now. I do the dialysis on Tuesdays and Fridays. I've booked
      three weeks in Vietnam in February. My licence runs out in autumn, and I need a day for the test.`,
  },
  {
    label: 'Our terms',
    side: 'client',
    names: `
      our terms, fee, fees, our fee, agency terms, commission for us, guarantee, our deal, what we agreed on
      fees, business terms, agreement with us`,
    asked: `
      What about our fee? Are you happy with our terms? What do you charge? What's your fee? Are other
      agencies working on it? Would you give it to us exclusively? What happens if it doesn't work out? Have
      you worked with agencies before? We said fifteen percent, didn't we? What do I owe you for this? Is that
      exclusive? And your invoice? How do we do it with the fee? We've got a contract with you from last time,
      haven't we? Are we the only ones on it?`,
    said: `
      Eighteen percent of the first year's salary. Twenty percent is too much, I can do fifteen. The same fee
      as last time. Half when they sign and half when they start. If they leave within three months, you find
      me another one for free. You've got it to yourselves for four weeks. There's another agency on it too.
      The last agency sent me thirty CVs and none of them fitted. I'd need to see an invoice before the end of
      the year. Send me your terms and I'll have a look. Nothing up front, and the rest after the trial
      period. I'd rather pay a fixed sum. I've promised it to another agency as well. If they go within six
      weeks, I want my money back. Your price went up, I noticed. I'd pay twenty if they stay a year.`,
  },
  {
    label: 'Job on offer',
    side: 'candidate',
    names: `job on offer, our job, the job we offered, what we offered, what we told them, the job we have`,
    asked: `
      What kind of company is it? Who's the client? Where is it? How big are they? What would I be doing
      there? Who would I be working for? What do they pay? Is it a permanent job? Why are they looking? What
      happened to the one before? When do they open? Would I have a team? What are the hours there? Is it far?
      Who would be my boss? How many people work there? Do they have a canteen? Is it a big company? What
      happened to the last one? What would I do in the first week? What's it called? Which town is that? What
      are they like? And who did it before?`,
    said: `
      I've got a client who makes garden furniture. There's a brewery that needs a planner. There's a company
      in Keynsham that's looking for somebody like you. They're looking for a second accountant. They've got
      forty people and a very nice boss. It's a family business, third generation. It's eight desks, right by
      the station. It's a small practice with four doctors. They'd open in June. You'd be the only one on the
      desk in the morning. You'd report to the head of sales. You'd have your own car and your own area. They
      pay up to forty, as far as I know. The job I have in mind is eight to four. The surgery I'm thinking of
      is out of town. The client wants somebody who stays. What I have is a maternity cover, for a year. I
      can't tell you the name yet. I've got one here at eighteen       pounds an hour. It would be a temporary
      contract at first. I think you'd like them. They do have a       canteen. I've got a shop in mind, near
      the station. They make furniture for schools, and the owner's a       lovely woman. They've just lost
      their second driver. You'd have three people and a small budget. It's a       new building with big
      windows. The boss would be a Mister Lund, he's strict but fair. They'd want you       from nine to five.
      It's permanent, after six months. What I've got on my desk is a job with a charity. They're in a hurry,
      because they open in spring. The team's young, most of them are under thirty. One of       our clients
      is a theatre, and they want a bookkeeper. Their hall holds nine hundred. My client's a       bakery with
      five shops. They've asked me to find somebody who can run the stores. They build boats, and
      they've been there since 1920. They're nice people, I've placed three there. It's a new post, so you
      could make of it what you like. They'd want to see you in a suit. There's parking, and the coffee's
      good. The salary's in the forties.`,
  },
  {
    label: 'Process',
    names: `
      hiring steps, steps, rounds, dates, how to apply, candidates they want to see, process, hiring process,
      interview process, interview rounds, interviews, interview steps, how they hire, how they want to meet
      people, how it goes on, timeline, who decides, selection, decision, stages, steps and dates, interview
      plan, how they choose, how they pick, path, the road, road to a yes, who says yes, decision makers, how
      they want to see people, meet people, meeting people, selection steps, procedure`,
    asked: `
      How does their process work? What does the process look like? How do you want to do the interviews? How
      would you go about picking somebody? How would you like to meet them? How do I get somebody through the
      door at yours? Talk me through what happens once I've sent you a CV. So if I've got somebody, what do we
      do with them? How many rounds are there? Who interviews them? Who else do they meet? Who decides? Who
      has the last word? Who signs it off? Who's got a veto? How long does all that take you? How quickly do
      you decide? How many would you like to see? How many do you want to meet? By when do you want a
      signature? Is there a test? Any checks? No paperwork? What's the path from CV to contract? How shall we
      run this? How do we do this? What do you want me to send? What does the selection look like? What's the
      first step on your side? Who do I send the CVs to? Who sits in on the interviews? Who makes the call?
      Who needs to agree? Does anybody else have to see them? Do they have to do a task? Will there be a trial
      day? Can we wrap it up by Easter? How fast can you move? How soon would you get back to me? When could
      you see people? Which days suit you for interviews? What would the interview be like? What should I
      prepare for? How many people are you seeing? Do you need references? And if you like somebody? What do
      you do with the ones you like? How would they get to know you? Whom would they talk to? What will you do
      with them? What happens on the day? Who'd they be talking to? How many do you want to see? Who's in the
      room? Do you want to see them all at once? What do you do to find out? Who else wants to have a say? How
      do you decide in the end? Where shall I send them? How long do I have? Will they have to show what they
      can do? What comes after the first talk? And then they get the job? Who has to like them? When's the
      first date you could see somebody? How do I know that you've decided? What do they have to do there? And
      after that?`,
    said: `
      Two rounds, first me on a video call, then a morning with the team. Half an hour with me first. It's a
      call with me, and then a paid day with the team. Then they get a little exercise and talk us through it.
      There's a call with the manager, then they'd send you a small task, and then half a day on site. They
      come in for an hour and do a sample. Bring them by on a Tuesday, they walk the floor with me and run a
      part. Just send them round for a cup of tea. Rohan rings them, ten minutes. I only meet them at the end,
      to say hello. She runs product, and if she says no, it's no. Our finance director, but that's a
      formality. My partner and I, together. No more than two weeks from start to finish. A week, if nobody's
      on holiday. Three or four, by the end of the month if you can. End of October would be a dream. Send me
      the CV, I answer the same day. No homework. A drug test and a background check. After that it's the
      police check, and that takes three weeks. They'd have you in for a walk round the site first, and then a
      chat with the manager. They'll want you for an assessment, it's about an hour. He'll want thirty minutes
      on Zoom. She'd like you to come for a trial morning. The next thing is a trial day, they usually do it
      on a Monday. Their chairman likes to meet people over lunch first. They normally start with a chat and
      then you'd go down for a day. I'd meet them for a coffee first. Then they spend a day with the team, and
      we all have a say. My deputy reads them all, and the good ones get an hour with the two of us. There's a
      short writing test. Then we have them cook a menu for six. They'd teach a lesson, and the head watches.
      A phone call, a meeting, and that's it. Three interviews, the last one with the owner. My wife has to
      agree too, she does the books. The board has to approve it. I decide, nobody else. It's up to the
      committee. Human resources will insist on a credit check, that adds ten days. We take up two references.
      They need a medical before they can start. I can see people on Thursdays. I'd like to have it done by
      the end of March. From the first call to the contract it's about three weeks. You'll have an answer
      within two days. I don't want to see more than five. Send them to my assistant, she sorts them. We'd fly
      them over for the last round. The founder wants to meet everybody herself. First it's a short call with
      human resources, then a case study. They'll show you round and you'd meet the team. First me, then a
      morning with the team. I ring them, and if the voice is right they come in. They work a Saturday with
      us, paid, and then we know. It's my partner who has the last word. The whole thing takes ten days. I
      want to see four people, all in one afternoon. We check their papers and ring the last boss. There's a
      trial period of three months. They make me a cake, and then we talk. My son looks at the papers, I look
      at the people. First a chat, then a day on the lorry, then the contract. I need two references and I do
      ring them. They get a yes or a no the same evening. They play for us on a Sunday, and the congregation
      decides. First they cook something, and then we look at the papers. I'd like four, and I'll choose two
      to come back. We sit down together, the three partners, and it has to be all three. They come on a
      Monday, when it's quiet. An hour with the team, without me. The owner's in Italy, so that would be a
      video call. I always ring the last boss myself. It goes to the board on the first Tuesday of the month.
      I want it settled by the middle of June. Give me two days to read them. They can start on trial and
      we'll see after a month. Police check, health check, and then the contract. You'll hear from me the same
      day. I see them first, and if I'm not sure, my sister sees them too. They come by at four, when it's
      quiet, and we have a cup of tea. A practical morning, paid, and then we talk money. The personnel office
      needs three weeks for its stamp. Our own client wants to see a name by the fifteenth. I'd like two on
      Thursday and two on Friday. The union gets a week to look at it. First the phone, then the factory, then
      the contract. They'd be on trial for six months. I'll let you know within a day or two.`,
  },
  {
    label: 'Next steps',
    names: `
      to do, todos, what we promised, next steps, next step, next, what happens next, action items, to-dos,
      follow up, actions, what we agreed, what we promised, promises, how we go on, how it goes on from here,
      agreed, what I do next, follow ups, my tasks, homework, what to do now, who does what`,
    asked: `
      What are the next steps? What happens next? When do we speak again? How do we go on from here? When will
      I hear from you? Anything else you need from me? Could you send me your terms? Can you send me the job
      description? So what happens now? What do you need from my side? When can I expect to hear something?
      Shall I call you on Monday? Would you like to see the job description? Can you put that in an e-mail?
      What should I do until then? Will you let me know? Shall I send you anything? What do I do now? Who does
      what now? What do you want me to do? When will you have something for me? Shall we speak on Thursday?
      Shall I bring my papers? What can I do in the meantime?`,
    said: `
      I'll send your details over this afternoon. I'll send your profile to the client today. I'll put your CV
      in front of them today and ring you by Thursday. I'll get you a slot with him before the weekend. I'll
      get it booked for Thursday and text you the address. I'll text you the address tonight. I'll write this
      up and send it to you tonight. I'll write to you this evening with the details. I'll ring their chief
      engineer after lunch. I'll speak to the manager today. I'll ring two people tonight and let you know in
      the morning. I'll send you two descriptions by e-mail, and you tell me which one you prefer. I'm gonna
      send you two names by tomorrow noon. I'd like to introduce you to a family business. I know a firm that
      builds machines. I've got somebody I'd like you to see. Let me get you in front of the manager this
      week. You'll have the first profiles next Wednesday. You'll get five profiles on Monday. You'll hear
      from me by Friday. Just the job description, I'll have my assistant send it over. Then we'll move fast.
      We'll speak again next week. Send me the contract and I'll sign it. I'll drop them a line tonight. I'll
      call the founder right after this. I'll have three names for you on Friday. I'll be in touch on Tuesday
      with a shortlist. I'm going to speak to a firm in Taunton and ring you tomorrow. I'll pass your profile
      on. I'll check that and come back to you. I'll have a word with the owner and give you a shout. I'll
      mail you the contract. I'll set up a call for next week. I'll put the advert online today. I'll talk to
      my wife and let you know. I'll get my certificates together and send them to you. I'll update my CV by
      Sunday. We'll talk on Monday at ten. You'll get the invitation in a minute. Could you send me two
      references? Please send me your certificates. Have a think about it and call me. I've got a lovely
      couple in the next town who are looking for a partner. I've got a company in mind for you. There's a
      family business I'd like you to meet. I want to introduce you to somebody. I'll send you her papers
      tonight. I'll ring the owner this afternoon and tell you what he says. I'll bring my certificates on
      Thursday. I'll send you the job description and two dates. We'll meet at the shop on Tuesday at nine.
      I'll draw up the contract and mail it to you by Friday. I'll send you the address and ask for Mrs Lund.
      I'll ring you on Friday, whatever happens. I'll get you the brochure and the price list. I'll put you
      forward this afternoon. I'll tell them that you're coming on the ninth. I'll send you the form and you
      fill it in by Sunday. I'll talk to the owner at lunch. I'll give you a ring once I've heard from them.
      I'll drop off the papers on my way home. I'll find out about the parking and tell you. I'll get you two
      dates for next week. I'll send them your CV without the name. I'll write the advert, and you have a look
      at it. I'll ask my colleague about the visa. You'll get a mail with the address. Send me a photo of the
      certificate, please. Let me have your references by Friday. I'll mail you the address and the name of
      the boss. I'll tell her about you this evening. I'll check with my colleague in Bristol. I'll ring them
      at nine and you at ten. I'll put it in writing for you. I'll bring you two people next week. You'll find
      it all in the mail. Drop me a line when you've read it.`,
  },
];

/**
 * Place of a subject in `SUBJECTS`, counted from 0, so "Position" gives 0 and "Requirements" 1. A
 * label that isn't in the table gives -1 and no error, and that holds for "Small talk" as well,
 * since `SMALL_TALK` stands outside the array. Whoever adds a call has to spell the label just as
 * the table does.
 */
const placeOf = (name: string) => SUBJECTS.findIndex(({ label }) => label === name);
/**
 * Names and calls are matched by their order alone, so a new name needs its call at the same
 * position in both lists. The places are worked out once, when the module loads, and have to stand
 * below `SUBJECTS`, which can't be read before it is set. With the table as it is they come to 10,
 * 11, 12, 18 and 20. They move along when a subject is put in or taken out further up, which a
 * number written by hand wouldn't do; a number stored from an earlier order of the table would
 * then point to another subject.
 */
export const [SALARY, NOTICE, AVAILABILITY, JOB_ON_OFFER, NEXT_STEPS] = [
  placeOf('Salary'),
  placeOf('Notice period'),
  placeOf('Availability'),
  placeOf('Job on offer'),
  placeOf('Next steps'),
];
