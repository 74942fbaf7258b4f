// Pages that everybody may read, such as the terms. They must be true for these services.
#include "services/pages/PageList.h"

namespace Services {

Html TeachersNotice() {
  return R"(<p>Kelvra runs on this computer only, so there are no pages for teachers, and you can't create a class.
Children can practise as guests, or with a family's account.</p>)";
}

Html ShowTeachers(Visit&) { return Fill(R"(<div class="card narrow">{}</div>)", TeachersNotice()); }

Html ShowOtherAccounts(Visit&) {
  return R"(<div class="card narrow">
<p>You can't sign in with an account from another company, such as Google or Apple, because Kelvra runs on this computer
only.</p>
<p>Go back to the app and use an email address and a password instead. Any address will do: no emails are sent.</p>
</div>)";
}

Html ShowTerms(Visit&) {
  return R"(<div class="card text">
<p>Kelvra and its services run on this computer. They are free, and there is nothing to pay.</p>
<h2>What you can count on</h2>
<ul><li>You may use Kelvra for your family, for as long as you like.</li>
<li>Your family's accounts and work belong to you. You can change or delete them on these pages.</li></ul>
<h2>What is not guaranteed</h2>
<ul><li>Nobody else keeps a copy. If you lose this computer, you lose the work too. To keep it safe, ask
whoever installed Kelvra to back up the folder <code>~/.config/kelvra</code>, and every folder in
<code>~/.local/share</code> whose name starts with “kelvra”.</li>
<li>A question may contain a mistake, and a level may not be right. You know your child best.</li></ul>
<h2>Who to ask</h2>
<p>Whoever installed Kelvra on this computer. There is no company behind these services.</p></div>)";
}

Html ShowPrivacy(Visit&) {
  return R"(<div class="card text">
<p>Everything Kelvra knows about your family stays in your own files on this computer. In a school, these may be on the
school's server. These services send nothing anywhere else, and only this computer can reach them.</p>
<h2>What is kept</h2>
<ul><li><b>About you:</b> your name and email address. No emails are ever sent to it.</li>
<li><b>About your child:</b> first and last name, date of birth, username, curriculum, and class if there is one.</li>
<li><b>The work:</b> each answer and how long it took, stars, badges, rewards, and the app's settings.</li>
<li><b>Fault reports:</b> your words and a picture of the page. They aren't sent to anyone, so nobody reads
them.</li></ul>
<p>Passwords and PINs aren't stored as you type them. But somebody who can open your files could work out a PIN or a
short password, so don't use them anywhere else.</p>
<h2>Who can see it</h2>
<ul><li>You, on these pages, after signing in.</li>
<li>The children in your family and in your child's class. They see first names, the first letter of last names, stars,
badges, best scores, and news such as a new badge. You can hide your child from the class under “Details”.</li>
<li>Anyone who opens the apps here, until you log your family out. They can open your children's accounts without a
password.</li>
<li>Anyone who can open your files on this computer.</li></ul>
<h2>How long it is kept</h2>
<p>Until you delete it: a child's account under “Details”, your own under “Your account”. Each app
keeps its own copy, in a folder such as <code>~/.local/share/kelvramaths</code>. After deleting a child's account, tap
the child's name in each app they have used, or log in there yourself, and it deletes its copy. Do this before you
delete your own account, or the copies stay in these folders.</p>
<h2>Cookies</h2>
<p>Just one, which shows that you are signed in. It ends when you close the browser, or after half an hour without a
click.</p>
<h2>Who to ask</h2>
<p>Whoever installed Kelvra on this computer. Nobody else has your data.</p></div>)";
}

}  // namespace Services
