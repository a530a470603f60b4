Console.WriteLine("Fablet content builder");
